let underWay = 0;

/** Counts one recording or transcription as under way until the given function is called. */
export function holdVoiceBusy(): () => void {
  let held = true;
  underWay += 1;
  return () => {
    if (held) underWay -= 1;
    held = false;
  };
}

/** Whether anything said would be lost by leaving the page now. */
export function isVoiceBusy(): boolean {
  return underWay > 0;
}
