// When and where to a fire point shoots. Each rhythm is a data asset in content/data/fire; every fire point
// works on a copy of its own.
#pragma once
#include "client/battle/weapons/bullet_object_config.h"

namespace VelGame {

class BulletFirePointController;

// Base of all rhythms. A cycle is a row of volleys with a pause after each, and a longer pause at its end.
// From its own figures it also knows how much of its dragon's damage per second one bullet carries, so that a
// change of rhythm never changes a dragon's strength.
class BaseFireSchedule : public engine::Asset {
  ASSET(BaseFireSchedule)
 public:
  float fireCD = 0.5f;  // the pause at the end of a cycle
  float fireDelay = 0;  // from the start of a run to its first shot, and again after a reset

  void Init(FirePointController& firePoint);
  virtual void Reset() { delayed_ = false; }  // the first shot waits again, unless it still does
  void Begin();                               // a new run: a cycle under way is forgotten
  void Advance(float delta);                  // one frame
  virtual void ShootOnce() {}                 // one volley out of turn: when the bullet that carries it ends

  // What one bullet carries: 0.5 is half a second of the dragon's damage.
  virtual float GetDPSPercent() const;
  // The same before any of it goes to the fire points that its bullets carry.
  virtual float GetSourceFirePointTotalDPSPercent() const;

 protected:
  virtual void InitFireSchedule() {}
  virtual int32_t VolleyCount() const { return 1; }
  virtual int32_t BulletsPerVolley() const { return 1; }
  virtual float VolleyPause() const { return 0; }
  virtual void Volley(int32_t index) = 0;
  virtual bool MayStopBefore(int32_t) const { return true; }  // that volley, when its dragon ceases fire
  virtual void EndCycle() {}
  virtual float StartOffset() const { return 0; }           // of a run, on top of fireDelay
  virtual float DpsFactor() const;                          // of its fire point
  virtual bool IsQuickenedByTaps() const { return false; }  // for little dragons
  // Carried by a bullet, it deals its part of the damage out over that bullet's life, or over the life of its
  // own ones.
  virtual bool SharesByParentLife() const { return false; }

  FirePointController& FirePoint() const { return *firePoint_; }
  engine::Ref<BulletObjectController> Shoot(const DynamicBulletConfig& shot = {}) const;
  void PlaySound() const;

 private:
  void Wait(float seconds);

  engine::Ref<FirePointController> firePoint_;
  bool delayed_ = false;     // the delay of the first shot is behind it
  bool isStarting_ = false;  // the wait at the start of a run is under way
  int32_t volley_ = 0;       // the next one
  float pause_ = 0, waited_ = 0;
  float pauseScale_ = 1;  // shorter while the player taps; holds to the end of the cycle
};

// Bursts of single bullets.
class NormalFireSchedule : public BaseFireSchedule {
  ASSET(NormalFireSchedule)
 public:
  int32_t shootTimes = 1;
  float shootCd = 0;
  bool fireShake = false;  // each bullet strays by a random angle between these two
  float fireShakeRotationMin = 0, fireShakeRotationMax = 0;

  void ShootOnce() override;

 protected:
  int32_t VolleyCount() const override { return shootTimes; }
  float VolleyPause() const override { return shootCd; }
  void Volley(int32_t) override { ShootOnce(); }
  bool IsQuickenedByTaps() const override { return true; }
  bool SharesByParentLife() const override { return true; }
};

// A fan that opens step by step.
class OnOffFireSchedule : public BaseFireSchedule {
  ASSET(OnOffFireSchedule)
 public:
  int32_t shootTimes = 8;
  float shootCd = 0.1f;
  float angle = 4;              // from step to step, to both sides
  bool returnStep = false;      // and closes again
  bool rmSingleBullet = false;  // the first step has two bullets, too: none flies straight ahead

 protected:
  int32_t VolleyCount() const override { return shootTimes * (returnStep ? 2 : 1); }
  int32_t BulletsPerVolley() const override { return 2; }
  float VolleyPause() const override { return shootCd; }
  void Volley(int32_t index) override;
};

// A stream that sweeps to one side and back, then to the other.
class SwingFireSchedule : public BaseFireSchedule {
  ASSET(SwingFireSchedule)
 public:
  int32_t swingCount = 3;  // sweeps; four bring it back to the middle
  float shootCd = 0.1f;
  float includedAngle = 10;
  float swingBulletCount = 4;  // of a sweep
  bool swingReverse = false;

  float GetSourceFirePointTotalDPSPercent() const override;

 protected:
  int32_t VolleyCount() const override { return PerSweep() * swingCount + 1; }
  float VolleyPause() const override { return shootCd; }
  void Volley(int32_t index) override;
  bool MayStopBefore(int32_t index) const override;  // not within a sweep

 private:
  int32_t PerSweep() const { return int32_t(std::ceil(swingBulletCount)); }
};

// Several bullets at once: scattered, in a ring, or along an arc.
class HeapFireSchedule : public BaseFireSchedule {
  ASSET(HeapFireSchedule)
 public:
  enum class HeapFireScheduleType : int { FireRandom, FireCircle, FireArc };

  int32_t shootTimes = 1;
  float shootCd = 0;
  HeapFireScheduleType heapFireScheduleType = HeapFireScheduleType::FireRandom;
  int32_t bulletCount = 1;
  float randomMin = 0, randomMax = 0;
  bool uniformRandom = false;  // the bullets of a cycle are spread over the whole range
  float intervalRotation = 0;  // of the arc

  void ShootOnce() override;

 protected:
  void InitFireSchedule() override;
  int32_t VolleyCount() const override { return shootTimes; }
  int32_t BulletsPerVolley() const override { return bulletCount; }
  float VolleyPause() const override { return shootCd; }
  void Volley(int32_t) override { ShootOnce(); }
  void EndCycle() override { PlaySound(); }
  bool IsQuickenedByTaps() const override { return true; }

 private:
  float RandomRotation();

  std::vector<int32_t> slices_;  // of the range, in the order of their use
  int32_t nextSlice_ = 0;
};

// Several bullets at once from set places in set directions.
class FormantionFireSchedule : public BaseFireSchedule {
  ASSET(FormantionFireSchedule)
 public:
  int32_t shootTimes = 1;
  float shootCd = 0;
  int32_t bulletCount = 0;
  std::vector<engine::Vec2> pointCfg;
  std::vector<float> angleCfg;
  bool fireShake = false;
  float fireShakeRotationMin = 0, fireShakeRotationMax = 0;

  void ShootOnce() override;

 protected:
  void InitFireSchedule() override;
  int32_t VolleyCount() const override { return shootTimes; }
  int32_t BulletsPerVolley() const override { return bulletCount; }
  float VolleyPause() const override { return shootCd; }
  void Volley(int32_t) override { ShootOnce(); }
  bool IsQuickenedByTaps() const override { return true; }
  bool SharesByParentLife() const override { return true; }
};

// Bullets in threes, in a triangle that closes on its way.
class CustomFireSchedule1 : public BaseFireSchedule {
  ASSET(CustomFireSchedule1)
 public:
  int32_t shootTimes = 16;
  float shootCd = 0.1f;

  void ShootOnce() override;

 protected:
  int32_t VolleyCount() const override { return shootTimes; }
  int32_t BulletsPerVolley() const override { return 3; }
  float VolleyPause() const override { return shootCd; }
  void Volley(int32_t) override { ShootOnce(); }
};

// One ray, which stays until its dragon dies or ceases fire. The next one needs a Reset(), and the first one
// gone.
class RayFireSchedule : public BaseFireSchedule {
  ASSET(RayFireSchedule)
 public:
  engine::Vec2 firePointOffset{0};

  void Reset() override;
  void ShootOnce() override;

 protected:
  void Volley(int32_t) override;

 private:
  bool fireFinish_ = false;
  engine::Ref<BulletObjectController> ray_;
};

// One bullet at a time, towards an enemy in front.
class FanShapedSchedule : public BaseFireSchedule {
  ASSET(FanShapedSchedule)
 public:
  int32_t fireRotation = 90;    // how wide it looks for one, and half of it how far aside it shoots blindly
  int32_t raycastInterval = 5;  // degrees between two looks

 protected:
  void Volley(int32_t) override;
  float StartOffset() const override;  // enemies that arrive together don't shoot together
  float DpsFactor() const override { return 1; }

 private:
  std::optional<float> Aim() const;
};

}  // namespace VelGame
