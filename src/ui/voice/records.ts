/** What the server is configured for. */
export interface JournalStatus {
  transcription_configured: boolean;
  /** Whether a model can ask the questions of a reflection. */
  interview_configured: boolean;
}

export interface Transcript {
  text: string;
}

/** The text with the transcript added on a new line. */
export const withTranscript = (text: string, transcript: string): string =>
  transcript.trim() ? [text, transcript].filter(Boolean).join('\n') : text;
