/**
 * Words a wait by its length; each limit belongs to the later text, so exactly 5 seconds gives
 * "Still thinking…".
 */
export function reflectionWaitingText(seconds: number): string {
  if (seconds < 5) return 'Thinking…';
  if (seconds < 15) return 'Still thinking…';
  if (seconds < 30) return 'Taking longer than usual';
  return 'DeepSeek is slow right now. You can keep waiting or stop.';
}
