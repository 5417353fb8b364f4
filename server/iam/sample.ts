/*
 * Fills in what the account pages show for the sample user, who must already exist. The profile is
 * changed in place, the devices are written as sessions, and the waiting users go through
 * `createUser` like real sign-ups.
 */
import { randomUUID } from 'node:crypto';
import type { Sample } from '../family.ts';
import { found } from '../family.ts';
import { digestOf, randomToken } from './secrets.ts';
import { sessionsOf } from './sessions.ts';
import { changeUser, createUser, usersOf } from './users.ts';

/** The sample user's profile, two more devices, and two users who are waiting for approval. */
export const writeSampleDevicesAndUsers: Sample = (services, userId) => {
  const { store, now } = services;
  const user = found(usersOf(store).get(userId), 'User');
  changeUser(store, user, {
    display_name: 'Jonna',
    headline: 'Front-end developer, moving to the harbour',
    about: 'Short answers, please. I cook for one, and I am learning Portuguese for Lisbon.',
    email: { address: 'demo@example.com', verified: true },
  });
  // Saved directly because `openSession` would set the last activity to now. The refresh token is
  // dropped once its digest is taken, so these sessions can't be renewed.
  for (const [hoursAgo, userAgent] of sampleDevices) {
    const id = randomUUID();
    sessionsOf(store).save(id, {
      id,
      user_id: userId,
      user_agent: userAgent,
      refresh_digest: digestOf(randomToken()),
      last_active_at: new Date(now().getTime() - hoursAgo * 3_600_000).toISOString(),
    });
  }
  // Without a password the stored hash is empty, which no password matches, so even after approval
  // these two can't sign in with one.
  for (const username of ['mara', 'tobias']) {
    createUser(
      services,
      { username, password: null },
      { role: 'user', is_approved: false, status: 'pending' },
    );
  }
};

/**
 * The hours are subtracted from the current time: 76 puts the last activity 3 days and 4 hours
 * ago.
 */
const sampleDevices: [hoursAgo: number, userAgent: string][] = [
  [
    5,
    'Mozilla/5.0 (Linux; Android 16; Pixel 9 Build/BP2A; wv) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/143.0.7499.52 Mobile Safari/537.36 OstrelAndroid/1.4.0',
  ],
  [76, 'Mozilla/5.0 (Windows NT 10.0; Win64; x64; rv:147.0) Gecko/20100101 Firefox/147.0'],
];
