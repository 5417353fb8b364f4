/*
 * Fills a new user's tracker with projects, issues, visits, comments and files that look as if
 * they had grown over months. Everything passes through the same functions as real requests, on a
 * tracker whose clock is set back, so activity, closing times and repetitions come about by the
 * usual rules. Types are saved first because issues find theirs by name, and details come last
 * because they look up issues by name. Calls for one issue must follow the order of its life.
 */
import { type IssueWhen, typeNamed } from '#/apps/issues/records.ts';
import { drawPdf, drawPng } from '../drawnFiles.ts';
import { found, type Sample, type Services } from '../family.ts';
import { Notes } from '../notes/notes.ts';
import { sampleDays, seededRandom } from '../sampling.ts';
import { changeIssue, createIssue, issueOf, setWhen, stageIssue } from './issues.ts';
import {
  allotment,
  everyday,
  harbourFlat,
  type SampleIssue,
  type SampleProject,
  wellbeing,
} from './sampleProjects.ts';
import { addComment, addLink, attach, linkNote } from './sections.ts';
import { archiveProject, issueTypes, saveProject, saveType, statusIds } from './setup.ts';
import { openTracker, type StoredIssue } from './stored.ts';
import { addFollowUp, addTask, linkTask } from './visits.ts';

export const writeSampleIssues: Sample = (services, userId) => {
  const past = openPast(services, userId);
  saveType(past.on(360), {
    name: 'Repair',
    icon: 'icon:wrench',
    color: 7,
    description_template: '# What is broken\n\n# What I have tried\n',
  });
  saveType(past.on(360), {
    name: 'Idea',
    icon: 'icon:lightbulb',
    color: 3,
    description_template: '',
  });

  writeProject(past, harbourFlat);
  writeProject(past, everyday);
  writeVisits(past, writeProject(past, wellbeing).id);
  // Archived only after its issues are written, and dated 148 days back.
  archiveProject(past.on(148), writeProject(past, allotment), true);
  writeDetails(past);

  // The page belongs to the sample notes; without it the link is simply left out.
  const page = new Notes(services, userId).list().find(({ name }) => name === 'Van quotes');
  const van = past.named('Book a van for moving day');
  if (page) linkNote(past.on(3), van, { note_id: page.id, title: page.name });
};

type Past = ReturnType<typeof openPast>;

/** Lets the sample use the family's own rules, with the clock set back. */
function openPast(services: Services, userId: string) {
  const { at, day } = sampleDays(services);
  const present = openTracker(services, userId);
  // A copy of the tracker that differs only in `now`; the records are shared, so what is written
  // at one time is seen at the others. The default times keep one day in order: added at 08:15,
  // staged at 18:30, status changed at 20:10.
  const on = (daysAgo: number, time = '18:30') => ({ ...present, now: () => at(daysAgo, time) });
  // Reads the issue again by its id, because the caller's copy may be older than a staging or a
  // follow-up, and a save writes the whole record.
  const setStatus = (issue: StoredIssue, status_id: number, daysAgo: number) =>
    changeIssue(on(daysAgo, '20:10'), issueOf(present, issue.id), { status_id });
  const named = (name: string) =>
    found(
      present.issues.list().find((issue) => issue.name === name),
      name,
    );
  // The type is given by its name; one that is not found leaves the issue without a type.
  const add = (
    daysAgo: number,
    name: string,
    type: string,
    more: Partial<StoredIssue> & { project_id: number },
  ) =>
    createIssue(on(daysAgo, '08:15'), {
      name,
      description: '',
      priority: 'medium',
      status_id: statusIds.toDo,
      parent_id: null,
      issue_type_id: typeNamed(type.toLowerCase(), issueTypes(present))?.id ?? null,
      ...more,
    });
  // The seed is fixed, so the numbers drawn depend only on the order of the calls.
  return { day, on, add, named, setStatus, random: seededRandom('issues') };
}

function writeProject(past: Past, { begun, issues, ...form }: SampleProject) {
  const { on, random } = past;
  const project = saveProject(on(begun), form);
  // Writes an issue and then those under it, each no older than its parent. Days are counted
  // backwards: finished 10 days ago with draws of 20, 4 and 2 means created 30 days ago, staged
  // 14, in progress 12, done 10 and off the board 9.
  const write = (sample: SampleIssue, parent_id: number | null, oldest: number) => {
    const {
      name,
      type = 'Task',
      priority = 'medium',
      description = '',
      board,
      due,
      under,
    } = sample;
    const closed = sample.done ?? sample.cancelled;
    // An issue with others under it gets the greatest age it may have, less one day, to leave room
    // for them. For the rest `oldest` is the limit, so none is older than its project or parent.
    const age = under ? oldest - 1 : Math.min(oldest, (closed ?? 8) + random.between(6, 40));
    // `day` counts into the past, so a due day ahead needs the minus: due in 3 days is `day(-3)`.
    const scheduled_on = due === undefined ? null : past.day(-due);
    const more = { project_id: project.id, parent_id, priority, description, scheduled_on };
    const issue = past.add(age, name, type, more);
    // Has to happen before closing, since a closed issue is refused on the board.
    if (board || closed) stageIssue(on((closed ?? 1) + random.between(4, 5)), issue, true);
    if (board === 'begun' || sample.done) {
      past.setStatus(issue, statusIds.inProgress, (closed ?? 0) + random.between(1, 3));
    }
    if (closed) {
      const ended = past.setStatus(
        issue,
        sample.done ? statusIds.done : statusIds.cancelled,
        closed,
      );
      // Needs the issue as returned by the status change; saving the earlier copy would reopen it.
      if (!board) stageIssue(on(closed - 1), ended, false);
    }
    for (const child of under ?? []) write(child, issue.id, age);
  };
  for (const issue of issues) write(issue, null, issue.under ? 60 : begun);
  // Read again, as the copy from `saveProject` dates from before the issues were written.
  return found(on(0).projects.get(project.id), 'Project');
}

const practice =
  'Place: Dr Aldous, 4 Lantern Street\nPhone: +49 (40) 555 01-23\nCall hours: Mon–Fri 8–12';

function writeVisits(past: Past, project_id: number): void {
  const { on, day, named, setStatus } = past;
  const visit = (name: string, age: number, description: string, when: Partial<IssueWhen>) => {
    const issue = past.add(age, name, 'Appointment', { project_id, description });
    // The schedule is replaced as a whole, so the values of the new issue fill in what `when` does
    // not name.
    return setWhen(on(age), issue, { ...issue, ...when });
  };
  // Positive numbers lie ahead and negative ones in the past: -5 is a visit five days ago.
  const inDays = (days: number, scheduled_time: string) => ({
    scheduled_on: day(-days),
    scheduled_time,
  });
  const saturday = { kind: 'saturday_before', time: '10:00' } as const;

  const first = visit('Family doctor: headaches', 30, practice, inDays(-5, '09:15'));
  addFollowUp(on(5, '11:00'), first, 'doctor', 'Eye test');
  addFollowUp(on(5, '11:02'), first, 'task', 'Pick up the prescription');
  setStatus(named('Pick up the prescription'), statusIds.done, 4);
  // Also creates the next visit, still without a date, which is renamed and booked below.
  addFollowUp(on(5, '11:05'), first, 'next_visit', 'Ask about magnesium');
  setStatus(first, statusIds.done, 5);
  const eyes = named('Eye test');
  setWhen(on(4), eyes, { ...eyes, rough_when: 'After the move' });

  // `first` was copied before it got its `next_id`, so it is looked up again. Both visits still
  // share one name here, and the search returns the earlier.
  const next = changeIssue(on(4), issueOf(on(4), named(first.name).next_id ?? ''), {
    name: 'Family doctor: results',
    description: `${practice}\n\nSecond floor. Bring the list of what I take.`,
  });
  const booked = setWhen(on(4), next, {
    ...next,
    ...inDays(8, '10:30'),
    reminders: [saturday, { kind: 'hours_before', hours: 2 }],
  });
  const before = (name: string, scheduled_on: string | null) =>
    addTask(on(3), booked, { name, phase: 'before', scheduled_on });
  setStatus(before('Find the old findings', null), statusIds.done, 2);
  before('Print the headache diary', day(-7));
  // Twelve hours before 07:45 is 19:45 on the evening before. The test is an appointment of its
  // own and is linked below as something to do before the doctor's visit.
  const blood = visit('Blood test', 4, `${practice}\n\nNothing to eat after 22:00.`, {
    ...inDays(2, '07:45'),
    reminders: [{ kind: 'hours_before', hours: 12 }],
  });
  linkTask(on(3), booked, blood);

  const dentist = visit(
    'Dentist: check-up',
    200,
    'Place: Pier Dental, 18 Cable Walk\nPhone: +49 (40) 555 07-70',
    {
      ...inDays(-165, '16:00'),
      reminders: [saturday],
      repeat: { unit: 'months', every: 6 },
    },
  );
  // Finishing creates the next check-up six months after the visit, not after today, which puts it
  // some two to three weeks ahead.
  setStatus(dentist, statusIds.done, 165);
  setStatus(visit('Physiotherapy', 12, '', inDays(4, '17:00')), statusIds.cancelled, 2);
}

function writeDetails({ on, named }: Past): void {
  const van = named('Book a van for moving day');
  const room = named('Measure the living room');
  const comment = (issue: StoredIssue, daysAgo: number, body: string) =>
    addComment(on(daysAgo, '21:05'), issue, { body, reply_to_id: null });

  addLink(on(7), van, room, 'depends_on');
  addLink(on(7), named('Register the new address'), named('Have the post forwarded'), 'related');
  comment(van, 3, 'Kranich hold the day for me until **Friday**. They want a deposit of €50.');
  // The identifier is taken from the issue, so the mention stays right whatever number it was
  // given.
  comment(van, 1, `Mira can help. Only #${room.identifier} is missing now.`);
  comment(named('The kitchen tap drips'), 2, 'The caretaker says it is only the washer.');

  const offer = drawPdf([['Kranich Transporte', '', 'Five hours, two helpers: EUR 340.00']]);
  attach(on(3), van, { name: 'offer.pdf', type: 'application/pdf', bytes: offer });
  attach(on(2), room, { name: 'floor-plan.png', type: 'image/png', bytes: floorPlan() });
}

/**
 * Coordinates are fractions of the width and height, and the first rectangle that contains a point
 * decides its colour, so details come before the surfaces they lie on. The point (0.07, 0.5) is
 * outside the light inner area and becomes dark border.
 */
function floorPlan(): Uint8Array {
  return drawPng(240, 160, (x, y) => {
    const within = (left: number, top: number, right: number, bottom: number) =>
      x > left && x < right && y > top && y < bottom;
    if (within(0.25, 0.08, 0.6, 0.11)) return [120, 175, 230];
    if (within(0.22, 0.16, 0.63, 0.34)) return [214, 150, 96];
    // The second, smaller rectangle cuts a light gap into the lower border: (0.75, 0.91) would be
    // dark without it.
    if (within(0.08, 0.11, 0.92, 0.89) || within(0.7, 0.8, 0.85, 1)) return [250, 247, 240];
    return within(0.06, 0.08, 0.94, 0.92) ? [70, 70, 80] : [250, 247, 240];
  });
}
