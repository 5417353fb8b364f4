/*
 * Checks deviceLabel against a table of user agents, each with its expected label and kind.
 * Several rows extend or cut two shared Chrome strings, so that they differ only in the mark being
 * tested.
 */
import { expect, test } from 'vitest';
import { deviceLabel } from './deviceLabel.ts';

/**
 * As it stands this is a phone; the row that takes out ' Mobile' expects a tablet with the same
 * label.
 */
const chromeOnAndroid = 'Mozilla/5.0 (Linux; Android 16; K) Chrome/143.0 Mobile Safari/537.36';
/**
 * It names both Chrome and Safari, and with Edg/ added the label must still be Edge.
 */
const chrome = 'AppleWebKit/537.36 (KHTML, like Gecko) Chrome/143.0 Safari/537.36';

test.each([
  [null, 'Unknown device', 'computer'],
  ['curl/8.5', 'Unknown device', 'computer'],
  [`(Windows NT 10.0) ${chrome} OstrelDesktop/1.4.0`, 'Ostrel desktop app', 'computer'],
  [`${chromeOnAndroid} OstrelAndroid/1.4.0`, 'Ostrel Android app', 'phone'],
  [chromeOnAndroid, 'Chrome on Android', 'phone'],
  [chromeOnAndroid.replace('; K)', '; K; wv)'), 'Ostrel app on Android', 'phone'],
  [chromeOnAndroid.replace(' Mobile', ''), 'Chrome on Android', 'tablet'],
  [`(Windows NT 10.0) ${chrome} Edg/143.0`, 'Edge on Windows', 'computer'],
  ['(Macintosh; Intel Mac OS X 10_15) Version/26.1 Safari/605.1', 'Safari on macOS', 'computer'],
  ['(iPad; CPU OS 26_1 like Mac OS X) Version/26.1 Safari/605.1', 'Safari on iPadOS', 'tablet'],
  ['(X11; Linux x86_64)', 'Linux device', 'computer'],
])('%s', (userAgent, label, kind) => {
  expect(deviceLabel(userAgent)).toEqual({ label, kind });
});
