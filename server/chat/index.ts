import type { Family } from '../family.ts';
import { fileRoutes } from './fileRoutes.ts';
import { writeSampleFiles } from './sampleFiles.ts';

/** The assistant, and the files that it can see. */
export const chat: Family = {
  routes: { 'ai/chat/files': [fileRoutes] },
  samples: { 'ai/chat/files': writeSampleFiles },
};
