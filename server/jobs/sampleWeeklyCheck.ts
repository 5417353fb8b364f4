/*
 * Writes a finished chat that looks as if the weekly check had been running for some time. The
 * request, the answer and the set-up happen under a clock set back to the chat's beginning, and
 * three past runs are added after them, oldest first.
 */
import { addMessage, changeChat, createChat } from '../chat/chats.ts';
import { addPastRun } from '../chat/followUps/sample.ts';
import { addAnswer } from '../chat/runs.ts';
import { weekdayFromMonday } from '../days.ts';
import type { Sample } from '../family.ts';
import { asAt, sampleDays } from '../sampling.ts';
import { setUpWeeklyCheck } from './weeklyCheck.ts';

export const writeSampleWeeklyCheck: Sample = (services, owner) => {
  const { today, at, isPast } = sampleDays(services);
  // Days since the latest Monday check that is already over: 2 on a Wednesday, and on a Monday 0
  // from 08:01 or else 7. The || works because Monday itself counts as 0.
  const sinceMonday = weekdayFromMonday(today) || (isPast(at(0, '08:01')) ? 0 : 7);
  // 17 days before that Monday is a Friday, three days ahead of the first run.
  const began = asAt(services, at(sinceMonday + 17, '20:30'));
  const { id } = createChat(began, owner, { title: 'Weekly check of companies' });
  addMessage(began, owner, id, {
    role: 'user',
    content: 'Check my watched companies every Monday.',
  });
  const content = 'I will read their careers pages on **Mondays at 08:00**.';
  addAnswer(began, owner, id, { content }, at(sinceMonday + 17, '20:31'));
  setUpWeeklyCheck(began, owner, id);

  const summaries = [
    'One new role at Pulsgarten.',
    'One new role at Quayline.',
    'Nothing new that fits.',
  ];
  summaries.forEach((summary, week) => {
    // The runs fall 14, 7 and 0 days before that Monday.
    const moment = at(sinceMonday + 14 - week * 7, '08:00');
    const result =
      week < 2
        ? ({ outcome: 'notified', notification_status: 'sent' } as const)
        : ({ outcome: 'quiet' } as const);
    addPastRun(services, owner, id, moment, { ...result, summary }, { content: summary });
  });
  changeChat(services.store, owner, id, { status: 'done' });
};
