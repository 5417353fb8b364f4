/** What the server is set up for. */
export interface JournalStatus {
  transcription_configured: boolean;
  /** Someone is there to ask the questions of a reflection. */
  interview_configured: boolean;
}

export interface Transcript {
  text: string;
}

/** A text with what was said added on a line of its own. */
export const withTranscript = (text: string, transcript: string): string =>
  transcript.trim() ? [text, transcript].filter(Boolean).join('\n') : text;
