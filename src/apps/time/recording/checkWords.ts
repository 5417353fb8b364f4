/*
 * Turns the raw values of a recorder check into the words, icons and time labels shown to the
 * user, and into a plain-text report. Lookup tables cover states, link ids, link statuses and
 * actions. The tables keyed by plain strings are read with a fallback for unknown keys, whereas
 * those keyed by a union type must name each member to compile. The time labels build on one
 * another and measure against a `now` given by the caller, not the clock.
 */
import {
  AppWindow,
  Battery,
  KeyRound,
  type LucideIcon,
  Monitor,
  Puzzle,
  Server,
  ShieldCheck,
  Smartphone,
  Upload,
  Zap,
} from 'lucide-react';
import type {
  RecorderAction,
  RecorderCheck,
  RecorderLink,
  RecorderLinkStatus,
} from '#/platform/timeRecorder.ts';
import { formatClockTime, labelText, toIsoDate } from '#/ui/dates/dates.ts';
import { plural } from '#/ui/kit/plural.ts';
import { isOneStepLeft } from './useRecorderCheck.ts';

/**
 * Not a complete list: a state without an entry, such as `needs-login`, reads “Not recording”.
 */
const statusWords: Record<string, string> = {
  starting: 'Starting',
  recording: 'Recording',
  'upload-failing': 'Not uploading',
  importing: 'Importing',
  'battery-setup': 'Almost done',
  'background-restricted': 'Uploads late',
  'not-installed': 'Not set up',
  unsupported: 'Can’t record here',
};

export const isServerUnreachable = ({ status }: RecorderCheck) =>
  status.state === 'upload-failing' && status.failure === 'server-unreachable';

/**
 * The order decides: an open setup step in the title outranks the state. An unreachable server
 * then reads “Uploads failing”, while `upload-failing` for another reason gets “Not uploading”
 * from the table.
 */
export function recorderStatusWord(check: RecorderCheck): string {
  if (isOneStepLeft(check.title)) return 'One step left';
  return isServerUnreachable(check)
    ? 'Uploads failing'
    : (statusWords[check.status.state] ?? 'Not recording');
}

export const deviceIcons = { computer: Monitor, phone: Smartphone };

const recorderLinkKinds: Record<string, { label: string; Icon: LucideIcon }> = {
  desktop: { label: 'Desktop', Icon: Monitor },
  phone: { label: 'Phone', Icon: Smartphone },
  device: { label: 'Server key', Icon: KeyRound },
  extension: { label: 'Extension', Icon: Puzzle },
  loaded: { label: 'GNOME runs it', Icon: Zap },
  windows: { label: 'Window changes', Icon: AppWindow },
  uploader: { label: 'Uploader', Icon: Upload },
  server: { label: 'Server', Icon: Server },
  access: { label: 'Usage access', Icon: ShieldCheck },
  background: { label: 'Background', Icon: Battery },
  read: { label: 'App use', Icon: AppWindow },
  upload: { label: 'Uploader', Icon: Upload },
};

/**
 * A link with an unlisted id still gets a badge, with its own title as the label.
 */
export const linkKind = ({ id, title }: RecorderLink) =>
  recorderLinkKinds[id] ?? { label: title, Icon: Monitor };

/**
 * `fail` and `warn` share a word because the checks list treats both as broken.
 */
export const linkStatusWords: Record<RecorderLinkStatus, string> = {
  ok: 'Passed',
  fail: 'Broken',
  warn: 'Broken',
  running: 'Working',
  ready: 'Ready',
  waiting: 'Waiting',
  'not-checked': 'Waiting',
};

export const recorderFixLabels: Record<RecorderAction, string> = {
  record: 'Reconnect',
  enable: 'Turn on',
  reinstall: 'Reinstall extension',
  retry: 'Try again now',
  'log-out': 'Log out now',
  'usage-access': 'Open Android settings',
  battery: 'Open battery settings',
  'skip-battery': 'Skip',
};

/** "Mon 9 Mar", with the year if it differs from that of `now`. */
export function checkDayLabel(at: string, now: string): string {
  const date = new Date(at);
  const parts = { weekday: 'short', day: 'numeric', month: 'short' } as const;
  // Drops the comma that may follow the weekday, so “Mon, 9 Mar” becomes “Mon 9 Mar”.
  const words = labelText('en-GB', date, parts).replace(',', '');
  return date.getFullYear() === new Date(now).getFullYear()
    ? words
    : `${words} ${date.getFullYear()}`;
}

/**
 * Units are rounded down: 119 seconds give “1 min ago” and 7,300 seconds “2 h ago”. A moment later
 * than `now` gives a negative number and so reads “just now”, which absorbs small clock
 * differences.
 */
export function checkAgoLabel(at: string, now: string): string {
  const seconds = Math.floor((Date.parse(now) - Date.parse(at)) / 1000);
  if (seconds < 5) return 'just now';
  if (seconds < 60) return `${seconds} s ago`;
  if (seconds < 3600) return `${Math.floor(seconds / 60)} min ago`;
  if (seconds < 86_400) return `${Math.floor(seconds / 3600)} h ago`;
  return `${plural(Math.floor(seconds / 86_400), 'day')} ago`;
}

/**
 * The day is left out when both times fall on the same date, leaving the clock time and the age.
 */
export function checkMomentLabel(at: string, now: string): string {
  const day = toIsoDate(at) === toIsoDate(now) ? '' : `${checkDayLabel(at, now)}, `;
  return `${day}${formatClockTime(at)} · ${checkAgoLabel(at, now)}`;
}

/**
 * The host includes a port if the address names one. Text that does not parse, such as
 * “example.com” without a scheme, is returned unchanged. “localhost:3000” does parse, with
 * “localhost” as its scheme and no host, so the `||` returns the whole text.
 */
export function serverHost(server: string): string {
  try {
    return new URL(server).host || server;
  } catch {
    return server || 'your server';
  }
}

/**
 * Each link gives a heading, its line and its details as one block of lines. A detail shows its
 * `value` if it has one, else the raw `at` time, unlike the checks list, where `at` comes first
 * and is put into words.
 */
export function recorderReportText(check: RecorderCheck, shellVersion: string | null): string {
  return [
    `Ostrel Time recorder report · ${check.checkedAt}`,
    `Ostrel app ${shellVersion ?? 'unknown'} · server ${check.server}`,
    `Device: ${check.deviceName} (${check.deviceId ?? 'not configured'})`,
    '',
    ...check.links.flatMap((link, place) => [
      `[${link.status}] ${place + 1}. ${link.title}`,
      `    ${link.line}`,
      link.details.map(({ label, value, at }) => `    ${label}: ${value ?? at ?? ''}`).join('\n'),
    ]),
    '',
    'Window titles, app names and the device key are left out.',
  ].join('\n');
}
