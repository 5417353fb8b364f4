/*
 * Fills a user's account with three example projects and files existing sample chats under them.
 * Each project is saved first, because its new id is what the chats then receive.
 */
import type { ProjectFields } from '#/apps/chat/projects/records.ts';
import type { Sample } from '../../family.ts';
import { changeChat } from '../chats.ts';
import { sampleChatTitled } from '../sampleChats.ts';
import { saveProject } from './projects.ts';

export const writeSampleProjects: Sample = (services, owner) => {
  // Takes the chat titles out, so that only real project fields are saved.
  for (const { chats, ...fields } of projects) {
    const project_id = saveProject(services, owner, fields).id;
    for (const title of chats) {
      // Chats are found by title, so renaming a sample chat means renaming it in the list below
      // too.
      changeChat(services.store, owner, sampleChatTitled(services, owner, title).id, {
        project_id,
      });
    }
  }
};

/**
 * It is read only when the sample is written, after the module has loaded, so it can stand below
 * its use. A title should appear under one project: a chat has a single project_id, and a later
 * entry would overwrite an earlier one.
 */
const projects: (ProjectFields & { chats: string[] })[] = [
  {
    name: 'The move',
    icon: 'icon:house',
    color: '6',
    description: 'From the old flat to the harbour.',
    instructions: `The new flat has two rooms and a balcony to the west, on the third floor without a lift.

I would rather borrow or buy used than buy new.
Whatever has a deadline goes on the moving list.`,
    chats: [
      'Flats to view',
      'Giving notice',
      'The flat at the harbour',
      'Emptying the freezer',
      'Plants for a windy balcony',
      'How many boxes',
    ],
  },
  {
    name: 'Job search',
    icon: 'icon:briefcase',
    color: '1',
    description: 'Applications, interviews and pay.',
    instructions: '',
    chats: ['My CV, shorter', 'What to ask for', 'Interview on Thursday'],
  },
  {
    name: 'Lisbon',
    icon: 'icon:plane',
    color: '2',
    description: '',
    instructions: '',
    chats: [
      'Saving for Lisbon',
      'Portuguese for two weeks',
      'When to go to Lisbon',
      'A room in Alfama',
    ],
  },
];
