import type { Family } from '../family.ts';
import { chatRoutes } from './chatRoutes.ts';
import { fileRoutes } from './fileRoutes.ts';
import { writeSampleFiles } from './sampleFiles.ts';
import { voiceRoutes } from './voiceRoutes.ts';

/** The assistant, and the files that it can see. */
export const chat: Family = {
  routes: {
    // biome-ignore format: one a line.
    'ai/chat': [
      chatRoutes,
    ],
    'ai/chat/files': [fileRoutes],
    ai: [voiceRoutes],
  },
  samples: {
    'ai/chat/files': writeSampleFiles,
  },
};
