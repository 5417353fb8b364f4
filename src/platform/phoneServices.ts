/** Services that only the phone shell has: health data, alarms and reminders, home screen widgets. */

import type { NotificationPermissionState } from './platform.ts';

/** The device and account of a phone service. `account` is the server's origin, a colon and the user's id. */
export interface PhoneDevice {
  serverUrl: string;
  account: string;
  /** The device's id and its one-time key, from its registration with the server. */
  deviceId: string;
  deviceKey: string;
}

/** The members of every service that talks to the server by itself, as a device of the user. */
interface PhoneService<Status> {
  status(): Promise<Status>;
  configure(device: PhoneDevice): Promise<void>;
  stop(): Promise<void>;
  syncNow(): Promise<void>;
}

export type HealthDataKind = 'sleep' | 'heartRate' | 'steps' | 'exercise';

export interface HealthDataReader {
  /** The kinds that the app may read; empty if it is not connected. */
  granted(): Promise<HealthDataKind[]>;
  request(kinds: readonly HealthDataKind[]): Promise<HealthDataKind[]>;
  openSettings(): Promise<void>;
  /** The records are sent to the server unchanged. */
  read(from: Date, to: Date): Promise<{ sleep: unknown[]; days: unknown[] }>;
  /** Resolves to whether Samsung Health has opened. */
  samsungHealth?: { open(): Promise<boolean> };
}

interface ReminderStatus {
  configured: boolean;
  /** Null if an earlier version of the interface set up the alarms. */
  account: string | null;
  deviceId: string | null;
  /** An error code with underscores. */
  lastError: string | null;
  notifications: NotificationPermissionState;
  exactAlarms: boolean;
  batteryUnrestricted: boolean;
}

export interface MedicineReminderStatus extends ReminderStatus {
  lastSyncAt: string | null;
  fullScreen: boolean;
}

export interface MedicineReminderService extends PhoneService<MedicineReminderStatus> {
  openSoundSettings(sound: 'reminder' | 'alarm'): Promise<void>;
  openFullScreenSettings(): Promise<void>;
  openBatterySettings(): Promise<void>;
}

export interface AppointmentReminderService extends PhoneService<ReminderStatus> {
  openSettings(): Promise<void>;
}

export interface HealthNudgeService
  extends PhoneService<{ configured: boolean; account: string | null }> {
  preferences(nudges: { water: boolean; coffee: boolean; episode: boolean }): Promise<void>;
}

export interface FeelingsPhoneStatus {
  configured: boolean;
  account: string | null;
  /** Whether the feelings widget is on the home screen. */
  hasWidget: boolean;
  reminders: boolean;
  lastError: string | null;
}

/** The progress of a press on the feelings widget. */
export interface PressStatus {
  waiting: boolean;
  /** Set once the press is stored as a moment. */
  momentUuid: string | null;
  name: string;
  at: string | null;
  offline: boolean;
}

export interface FeelingsPhoneService extends PhoneService<FeelingsPhoneStatus> {
  /** Each icon's reference, and its white 96 × 96 px image as a data URL. */
  setIcons(icons: { account: string; icons: { ref: string; png: string }[] }): Promise<void>;
  preferences(preferences: { reminders: boolean }): Promise<void>;
  pinWidget(): Promise<void>;
  pressStatus(press: { requestId: string }): Promise<PressStatus>;
}

export type FlareLevel = 'silent' | 'gentle' | 'ring';

export interface FlareSettings {
  symptomUuid: string;
  level: FlareLevel;
  vibrate: boolean;
}

export interface ComingTreatment {
  id: string;
  at: string;
  items: { name: string }[];
}

/** Reminders during an episode of a symptom. */
export interface FlarePhoneService {
  sound(symptom: { symptomUuid: string }): Promise<{ name: string }>;
  comingUp(symptom: { symptomUuid: string }): Promise<{ treatments: ComingTreatment[] }>;
  preview(settings: FlareSettings): Promise<void>;
  pickSound(settings: FlareSettings): Promise<{ name: string }>;
  /** `name` is the name of the symptom. */
  sample(settings: FlareSettings & { name: string }): Promise<void>;
  pinWidget(settings: FlareSettings): Promise<void>;
}
