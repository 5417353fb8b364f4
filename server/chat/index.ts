import type { Family } from '../family.ts';
import { chatRoutes } from './chatRoutes.ts';
import { fileRoutes } from './fileRoutes.ts';
import { followUpRoutes } from './followUps/routes.ts';
import { writeSampleFollowUps } from './followUps/sample.ts';
import { historyRoutes } from './history/routes.ts';
import { modelRoutes } from './modelRoutes.ts';
import { projectRoutes } from './projects/routes.ts';
import { writeSampleProjects } from './projects/sample.ts';
import { runRoutes } from './runRoutes.ts';
import { writeSampleChats } from './sampleChats.ts';
import { writeSampleFiles } from './sampleFiles.ts';
import { skillRoutes } from './skills/routes.ts';
import { writeSampleSkills } from './skills/sample.ts';
import { voiceRoutes } from './voiceRoutes.ts';
import { waitingRoutes } from './waitingRoutes.ts';

/** The assistant, and the files that it can access. */
export const chat: Family = {
  routes: {
    // biome-ignore format: one a line.
    'ai/chat': [
      runRoutes,
      waitingRoutes,
      followUpRoutes,
      historyRoutes,
      chatRoutes,
      modelRoutes,
    ],
    'ai/chat/files': [fileRoutes],
    'ai/chat/projects': [projectRoutes],
    'ai/chat/skills': [skillRoutes],
    ai: [voiceRoutes],
  },
  samples: {
    'ai/chat/files': writeSampleFiles,
    'ai/chat/sessions': writeSampleChats,
    'ai/chat/projects': writeSampleProjects,
    'ai/chat/skills': writeSampleSkills,
    'ai/chat/follow-ups': writeSampleFollowUps,
  },
};
