let underWay = 0;

/** Marks a recording or transcription as in progress until the returned function is called. */
export function holdVoiceBusy(): () => void {
  let held = true;
  underWay += 1;
  return () => {
    if (held) underWay -= 1;
    held = false;
  };
}

/** Whether leaving the page now would lose a recording. */
export function isVoiceBusy(): boolean {
  return underWay > 0;
}
