/**
 * Turns the user agent of a session into a label such as "Chrome on Android" and a kind of device.
 * The two are worked out separately from the same text. For the label, ordered tables of patterns
 * are searched and the first match wins: the app's own shells come first, then the system and the
 * browser are combined.
 */
interface DeviceLabel {
  label: string;
  kind: 'phone' | 'tablet' | 'computer';
}

/** A device's name and kind, from its browser's user agent. */
export function deviceLabel(userAgent: string | null): DeviceLabel {
  if (!userAgent) return { label: 'Unknown device', kind: 'computer' };
  return { label: labelOf(userAgent), kind: kindOf(userAgent) };
}

function kindOf(userAgent: string): DeviceLabel['kind'] {
  // The lookahead is tied to the start, so that a Mobile anywhere in the text, also after Android,
  // rules out a tablet.
  const isAndroidTablet = /^(?!.*Mobile).*Android/.test(userAgent);
  if (isAndroidTablet || /iPad|Tablet/.test(userAgent)) return 'tablet';
  return /Mobi|iPhone|iPod|Android/.test(userAgent) ? 'phone' : 'computer';
}

type Names = readonly (readonly [pattern: RegExp, name: string])[];

const shells: Names = [
  [/ OstrelDesktop\//, 'Ostrel desktop app'],
  [/ OstrelAndroid\//, 'Ostrel Android app'],
];

/**
 * The order matters here too: Android also names Linux, and iPads and iPhones say "like Mac OS X",
 * so the broader patterns come last.
 */
const systems: Names = [
  [/Android/, 'Android'],
  [/iPad/, 'iPadOS'],
  [/iPhone|iPod/, 'iOS'],
  [/CrOS/, 'ChromeOS'],
  [/Windows/, 'Windows'],
  [/Macintosh|Mac OS X/, 'macOS'],
  [/Linux|X11/, 'Linux'],
];

/** Most browsers also name the one they are based on, so the order matters. */
const browsers: Names = [
  [/Edg\/|Edge\/|EdgA\/|EdgiOS\//, 'Edge'],
  [/OPR\/|Opera/, 'Opera'],
  [/SamsungBrowser\//, 'Samsung Internet'],
  [/Firefox\/|FxiOS\//, 'Firefox'],
  [/Chrome\/|CriOS\//, 'Chrome'],
  [/Version\/[\d.]+.*Safari\//, 'Safari'],
];

function labelOf(userAgent: string): string {
  const nameIn = (names: Names) => names.find(([pattern]) => pattern.test(userAgent))?.[1];
  const shell = nameIn(shells);
  if (shell) return shell;
  const system = nameIn(systems);
  // An Android web view also names Chrome, so without this line it would be labelled "Chrome on
  // Android".
  if (system === 'Android' && userAgent.includes('; wv)')) return 'Ostrel app on Android';
  const browser = nameIn(browsers);
  if (browser) return system ? `${browser} on ${system}` : browser;
  return system ? `${system} device` : 'Unknown device';
}
