/*
 * Gives the records for device grading, mixer values, animations, captions, feedback and loose
 * settings their numbered field descriptions. The parts in PBConfig have no base, while the tables
 * in Zelk name PBConfig::Row with a number that differs from table to table. A new member needs a
 * FIELD here as well as its declaration in the header, or the description does not mention it.
 */
#include "config/tables/Device.h"

namespace Zelk::PBConfig {

DESCRIBE(PBAnimationArea, FIELD(1, Point1), FIELD(2, Point2));
DESCRIBE(MiscRewards, FIELD(1, ReplaySharingReward));
DESCRIBE(ReplayRecordingSettings, FIELD(1, CaptureMethod), FIELD(2, FrameRate), FIELD(3, PlaybackFrameRate),
         FIELD(4, ScaleFactor), FIELD(5, GifColorTable), FIELD(6, SharingStrategy));
}  // namespace Zelk::PBConfig

namespace Zelk {

DESCRIBE(DeviceGradingConfig, BASE(PBConfig::Row, 182), FIELD(1, Uid), FIELD(2, GraphicsMemorySize),
         FIELD(3, GraphicsShaderLevel), FIELD(4, ProcessorFrequency), FIELD(5, ProcessorCount),
         FIELD(6, SystemMemorySize));
DESCRIBE(AudioMixerConfig, BASE(PBConfig::Row, 175), FIELD(1, Uid), FIELD(2, ValuesDict));
DESCRIBE(AnimationsConfig, BASE(PBConfig::Row, 151), FIELD(1, Uid), FIELD(2, Prefab), FIELD(3, AnimationAreas),
         FIELD(4, SpawnPeriod), FIELD(5, Count));
DESCRIBE(VideoCaptionConfig, BASE(PBConfig::Row, 145), FIELD(1, Uid), FIELD(2, Captions), FIELD(3, Position),
         FIELD(4, CaptionStartTime), FIELD(5, CaptionDurationTime));
DESCRIBE(MiscConfig, BASE(PBConfig::Row, 203), FIELD(1, Uid), FIELD(2, MiscRewards), FIELD(3, ReplayRecordingSettings),
         FIELD(4, SocialMetaImageUrl));
// No member has number 2. Numbers are written out, not counted, so MailSubject stays 3.
DESCRIBE(FeedbackConfig, BASE(PBConfig::Row, 171), FIELD(1, Uid), FIELD(3, MailSubject), FIELD(4, MailBodyPlaceholder),
         FIELD(5, MailTo), FIELD(6, CoinReward), FIELD(7, ShowingPredicate), FIELD(8, HidingPredicate));

}  // namespace Zelk
