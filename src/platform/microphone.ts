/*
 * Opens the microphone through the browser and reduces failures to two reasons.
 */
import { type Microphone, MicrophoneError } from './platform.ts';

export function createMicrophone(deniedHelp: string): Microphone {
  return {
    deniedHelp,
    open: async () => {
      // Undefined on a plain http address, despite its type.
      const devices: MediaDevices | undefined = navigator.mediaDevices;
      if (!devices?.getUserMedia) throw new MicrophoneError('unavailable');
      try {
        // The await matters: without it a rejection would skip the catch. Whatever the cause, it
        // becomes "denied".
        return await devices.getUserMedia({ audio: true });
      } catch {
        throw new MicrophoneError('denied');
      }
    },
  };
}
