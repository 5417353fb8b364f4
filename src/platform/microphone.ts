import { type Microphone, MicrophoneError } from './platform.ts';

export function createMicrophone(deniedHelp: string): Microphone {
  return {
    deniedHelp,
    open: async () => {
      // Absent on a plain http address, whatever the type says.
      const devices: MediaDevices | undefined = navigator.mediaDevices;
      if (!devices?.getUserMedia) throw new MicrophoneError('unavailable');
      try {
        return await devices.getUserMedia({ audio: true });
      } catch {
        throw new MicrophoneError('denied');
      }
    },
  };
}
