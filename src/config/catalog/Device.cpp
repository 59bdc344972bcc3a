/*
 * Registers tables for feedback, animations, captions, audio and device grading, all in the Proto
 * format.
 */
#include "config/tables/Device.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Proto, FeedbackConfig);
CONFIG_TABLE(Proto, AnimationsConfig);
CONFIG_TABLE(Proto, VideoCaptionConfig);
CONFIG_TABLE(Proto, AudioMixerConfig);
CONFIG_TABLE(Proto, DeviceGradingConfig);
CONFIG_TABLE(Proto, MiscConfig);

}  // namespace Zelk
