// The settings of the analytics, which the remote configuration can change. Times are in seconds. Each has
// its path in the configuration, the key under which it is saved, its default value, and its limits.
#pragma once
#include "sdk/config/remote_config.h"

namespace Corvane::AnalyticsSettings {

inline const RemoteSetting<float> HeartbeatInterval{"heartbeat/interval", "QD.Heartbeat.Interval", 15, 1, 60};
inline const RemoteSetting<bool> HeartbeatEnabled{"heartbeat/enabled", "QD.Heartbeat.Enabled", true};
inline const RemoteSetting<float> HeartbeatBackfillThreshold{
    "heartbeat/backfill_threshold", "QD.Heartbeat.BackfillThreshold", 60, 1, 60};
inline const RemoteSetting<bool> FpsReportingEnabled{
    "performance_reporting/fps_reporting_enabled", "QD.Performance.FPSReportingEnabled", true};
inline const RemoteSetting<float> FpsReportingInterval{
    "performance_reporting/fps_reporting_interval", "QD.Performance.FPSReportingInterval", 60, 1};
inline const RemoteSetting<int> FlushTime{"analytics_config/flush_time", "QD.Analytics.FlushTime", 120, 0};
inline const RemoteSetting<float> RegisterBaseDelay{
    "analytics_config/register_retry_base_delay", "QD.Analytics.RegisterBaseDelay", 0.5f, 0.001f};
inline const RemoteSetting<float> RegisterMaxDelay{
    "analytics_config/register_retry_max_delay", "QD.Analytics.RegisterMaxDelay", 15, 0.001f};
inline const RemoteSetting<float> SendBaseDelay{
    "analytics_config/send_events_retry_base_delay", "QD.Analytics.SendEventsBaseDelay", 0.5f, 0.001f};
inline const RemoteSetting<float> SendMaxDelay{
    "analytics_config/send_events_retry_max_delay", "QD.Analytics.SendEventsMaxDelay", 5, 0.001f};
inline const RemoteSetting<int> SendMaxRetries{
    "analytics_config/send_events_retry_max_retries", "QD.Analytics.SendEventsMaxRetries", 5, 1};
inline const RemoteSetting<int> MaxStoredBatches{
    "analytics_config/max_batches_stored", "QD.Analytics.MaxBatchesStored", 300, 1};
// The percentage of devices that report it when a flush is stuck.
inline const RemoteSetting<int> WatchdogPercent{
    "analytics_config/watchdog_percent", "QD.Analytics.WatchdogPercent", 100, 0};

}
