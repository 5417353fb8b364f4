import type { Family } from '../family.ts';
import { chatRoutes } from './chatRoutes.ts';
import { fileRoutes } from './fileRoutes.ts';
import { modelRoutes } from './modelRoutes.ts';
import { runRoutes } from './runRoutes.ts';
import { writeSampleChats } from './sampleChats.ts';
import { writeSampleFiles } from './sampleFiles.ts';
import { voiceRoutes } from './voiceRoutes.ts';
import { waitingRoutes } from './waitingRoutes.ts';

/** The assistant, and the files that it can see. */
export const chat: Family = {
  routes: {
    // biome-ignore format: one a line.
    'ai/chat': [
      runRoutes,
      waitingRoutes,
      chatRoutes,
      modelRoutes,
    ],
    'ai/chat/files': [fileRoutes],
    ai: [voiceRoutes],
  },
  samples: {
    'ai/chat/files': writeSampleFiles,
    'ai/chat/sessions': writeSampleChats,
  },
};
