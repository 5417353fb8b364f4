/*
 * Writes the sample roles from a table of rows, then adds detail to a few of them. Each row
 * becomes a role at an existing company and, as far as the row says, is judged, given an
 * application and a CV, moved through its stages and closed. The ids are collected on the way, so
 * that the second half can find an open role by its company's name and add next steps, notes and
 * interviews. Dates count back from today, so the sample stays recent whenever it is written.
 */
import { type CloseReason, jobStageOrder, type Stage } from '#/apps/jobs/records.ts';
import { addChatFile } from '../chat/files.ts';
import { drawPdf } from '../drawnFiles.ts';
import { found, type Sample } from '../family.ts';
import { sampleDays } from '../sampling.ts';
import { Roles, type StoredRole, unprepared } from './roles.ts';

/**
 * daysAgo is when the role was first seen, and pay is in thousands. stage is the furthest stage
 * reached, with the earlier ones implied; null makes room for a close reason on a role that never
 * entered a stage.
 */
type Row = [
  company: string,
  title: string,
  daysAgo: number,
  pay: [low: number | null, high: number | null],
  /** Null if the advert hasn't been judged. */
  advert: string | null,
  stage?: Stage | null,
  closed?: CloseReason,
];

// biome-ignore format: a table.
const rows: Row[] = [
  ['Sonnwerk Nord', 'Senior front-end developer', 1, [72, 86], 'A small team, a four-day week, and a design system to look after.'],
  ['Sonnwerk Nord', 'Full-stack developer', 4, [65, 78], 'Billing and meters, with a share in the on-call rota.'],
  ['Gridlark', 'Interface engineer', 2, [78, 95], 'Maps and charts of the grid, all open source, in a small team.'],
  ['Chalkbird', 'Front-end developer', 3, [60, 70], 'Accessible homework plans. 32 hours are possible.'],
  ['Cratewise', 'Staff engineer, web', 5, [90, 110], 'Lead the design system. You join the on-call rota.'],
  ['Cratewise', 'Front-end developer, pricing', 6, [null, 74], 'Quotes and tariffs for forwarders.'],
  ['Penny Orchard', 'Senior web engineer', 6, [70, 85], 'A small team that ships an accessible app.'],
  ['Voltfjord', 'Lead developer, dashboards', 8, [null, null], 'Charging plans for crews, with frequent travel along the coast.'],
  ['Ledgerloom', 'Web developer', 9, [52, 60], 'Invoices and receipts in a small team.'],
  ['Kelpworks', 'Product engineer', 0, [66, null], null],
  ['Pixelmarsh', 'Tools developer', 0, [null, null], null],
  ['Quayline', 'Senior developer, passenger apps', 6, [74, 88], 'Accessible timetables for public transport, in a small team.', 'shortlisted'],
  ['Formhouse', 'Design system engineer', 5, [70, 82], 'Our design system is open source. We work a four-day week.', 'shortlisted'],
  ['Wayfen', 'Map interface developer', 2, [68, 80], 'Routes for bicycles, drawn by a small team.', 'shortlisted'],
  ['Pulsgarten', 'Senior front-end engineer', 14, [70, 84], 'Rotas for the people who look after patients.', 'applied'],
  ['Typewick', 'Editor engineer', 8, [76, 92], 'An open source editor, in a small team.', 'applied'],
  ['Tidewright', 'Senior interface developer', 21, [78, 92], 'Wind and wave charts, a design system, a small team.', 'interviewing'],
  ['Fernleaf Health', 'Front-end lead', 16, [62, 75], 'Accessible booking for patients.', 'screening'],
  ['Parcelfinch', 'React developer', 12, [55, 62], 'Locker screens, with night shifts before holidays.', null, 'dismissed'],
  ['Werk Sieben', 'Front-end consultant', 18, [80, 100], 'Client projects with frequent travel.', null, 'dismissed'],
  ['Docksmith', 'Web developer', 26, [58, 66], 'Berth plans, and a place in the on-call rota.', null, 'dismissed'],
  ['Tidewright', 'Data engineer', 33, [70, 85], 'Pipelines for wind measurements.', null, 'dismissed'],
  ['Railnest', 'Senior developer, booking', 38, [72, 90], 'Public transport across borders, in a small team.', 'screening', 'rejected_by_them'],
  ['Marrowfield', 'Front-end developer', 41, [64, 72], 'Order forms for canteens.', 'applied', 'posting_closed'],
  ['Elbsicher', 'Senior developer, claims', 44, [75, 88], 'A design system for twelve teams.', 'offer', 'declined'],
];

export const writeSampleRoles: Sample = (services, userId) => {
  const roles = new Roles(services.store, userId);
  const { day, at } = sampleDays(services);

  // Stores the PDF as a chat file first, because the role refers to it by the id that this
  // returns.
  const addCv = (uuid: string, company: string, daysAgo: number, tailoring: string[]) => {
    const name = `CV for ${company}.pdf`;
    const created_at = at(daysAgo, '20:15');
    // The texts come from the same lines as the drawing, so the stored text and the visible pages
    // agree.
    const page_texts = cvPages.map((lines) => lines.join('\n'));
    // pages is written by hand and must equal the length of cvPages.
    const pdf = { kind: 'pdf', content_type: 'application/pdf', origin: 'made', pages: 2 } as const;
    const file = { ...pdf, name, page_texts, created_at, updated_at: created_at };
    const file_id = addChatFile(services, userId, file, drawPdf(cvPages)).id;
    roles.addFile(uuid, { file_id, name, made_by: 'ostrel', created_at, tailoring });
  };

  const saved = rows.map(([name, title, daysAgo, [low, high], advert, stage, closed]) => {
    // The companies must have been written before; a name in the table that isn't among them ends
    // the run here.
    const company = found(roles.companies.named(name), name);
    // Null passes through the && untouched, so an unjudged role has no description and an open end
    // of the pay range stays open: [null, 74] gives null and 74000. The address is made from the
    // title, as in "Staff engineer, web" to staff-engineer-web.
    const { uuid } = roles.add({
      title,
      company_uuid: company.uuid,
      first_seen_on: day(daysAgo),
      url: `${company.website}/jobs/${title.toLowerCase().replace(/\W+/g, '-')}`,
      description_md: advert && `**${title}** at ${name}. ${company.does}.\n\n${advert}`,
      location: company.place,
      work_mode: company.work_mode,
      pay_min: low && low * 1000,
      pay_max: high && high * 1000,
      pay_currency: name === 'Penny Orchard' ? 'GBP' : 'EUR',
    });
    // Judged on the morning of the day it was first seen, ahead of any move. The Tidewright
    // assessment that is extended further down comes from here.
    if (advert) roles.judge(uuid, at(daysAgo, '08:00'));

    // applications is keyed by company, not by role. The check for a stage keeps Tidewright's
    // dismissed data role from getting the application meant for the other one.
    const prepared = stage && applications[name];
    if (prepared) {
      // Starting from unprepared gives the application its full set of fields, whatever the texts
      // leave out.
      roles.change(uuid, { application: { ...unprepared, ...prepared.texts } });
      // One day after the role was first seen, which is also the day of its first stage move.
      addCv(uuid, name, daysAgo - 1, prepared.tailoring);
    }
    // Includes the stage itself, hence the + 1: a stage at index 2 gives the first three. Without
    // a stage there are no moves.
    const stages = stage ? jobStageOrder.slice(0, jobStageOrder.indexOf(stage) + 1) : [];
    stages.forEach((reached, index) => {
      // The gaps grow by 1, 3, 5 days and so on. A role seen 21 days ago makes its first moves 20,
      // 19 and 16 days ago. daysAgo must be at least 1 + index * index, or the move falls in the
      // future.
      roles.moveTo(uuid, reached, day(daysAgo - 1 - index * index));
    });
    // A role with a stage closes 20 days after it was first seen, the others after one day: 38
    // gives day(18), and 12 gives day(11). A closed row with a stage therefore needs a daysAgo of
    // 20 or more, and its last move must come before the closing day.
    if (closed) roles.close(uuid, closed, day(daysAgo - (stage ? 20 : 1)));
    return { name, uuid, isOpen: !closed };
  });

  // Skipping closed roles makes the name clear for Tidewright, which has one open and one
  // dismissed role. Where a company has two open roles, as Cratewise does, the first row wins.
  const roleAt = (company: string) =>
    found(
      saved.find(({ name, isOpen }) => name === company && isOpen),
      company,
    ).uuid;
  const change = (company: string, change: Partial<StoredRole>) =>
    roles.change(roleAt(company), change);

  // Negative numbers lie ahead: this step is due today, the one for Formhouse in two days.
  change('Quayline', { next_action_due: day(0), location_note: 'Two office days' });
  change('Formhouse', { next_action_due: day(-2) });
  change('Pulsgarten', { next_action: 'Ask whether it arrived' });
  change('Gridlark', { pay_note: 'Plus a share of the profit' });
  change('Fernleaf Health', { next_action: 'Send two work samples', next_action_due: day(-4) });

  const talks = roleAt('Tidewright');
  const interview = (round: number, daysAgo: number, with_whom: string, body: string) => {
    const scheduled_at = at(daysAgo, '14:00');
    // The entry's own date is at least four days back, even if the interview is still to come.
    // Round 1 has both dates 6 days ago; round 2 is dated 4 days ago and scheduled 3 days ahead.
    const entry = { kind: 'interview', at: day(Math.max(daysAgo, 4)), scheduled_at };
    roles.addEvent(talks, { ...entry, round, with_whom, body });
  };
  // The events are added from oldest to newest: 16, 14, 6 and 4 days ago.
  roles.addEvent(talks, { kind: 'reply', at: day(16), body: 'They would like a short call.' });
  roles.addEvent(talks, { kind: 'call', at: day(14), with_whom: 'Ines Brandt' });
  interview(1, 6, 'Ines Brandt', 'Went well. They asked about slow charts.');
  interview(2, -3, 'The forecast team', 'Pairing on a real bug');
  // Read back because judging made it. The spread below keeps its other fields beside the new
  // ones, and if there is no assessment, none is invented.
  const { assessment } = roles.get(talks);
  // The due day and time repeat those of the second interview above, so change them together.
  roles.change(talks, {
    next_action: 'Second interview',
    next_action_due: day(-3),
    next_action_time: '14:00',
    notes: 'Bring the chart prototype.',
    assessment: assessment && {
      ...assessment,
      why_good: 'Charts are most of the work, and the office is ten minutes from the new flat.',
      concerns: 'Storm weeks may be long ones.',
      questions_md: '- Who talks to the crews?\n- What happens in a storm week?',
      score_breakdown: { the_work: 9, place: 10, pay_and_hours: 7 },
    },
  });
};

/**
 * Puts the shared greeting and closing around the one paragraph that differs.
 */
const letter = (middle: string) =>
  `Hello,\n\n${middle}\n\nMy CV is attached. I would be glad to talk.\n\nBest wishes`;

const whyUs = (answer: string) => ({
  label: 'Why would you like to work with us?',
  answer,
  optional: false,
  character_limit: 1000,
});

/**
 * Found by company name for rows with a stage. Staged roles at other companies get neither texts
 * nor a CV. The channel goes with the fields that are filled: an address, subject and letter for
 * email, a form address and questions for ats.
 */
const applications: Record<string, { texts: Partial<typeof unprepared>; tailoring: string[] }> = {
  Quayline: {
    texts: {
      channel: 'email',
      email_address: 'jobs@quayline.example',
      email_subject: 'Application: Senior developer, passenger apps',
      materials_md: letter(
        'I take your ferry every week, and I have spent four years making a ticket shop usable for everybody. I would like to do the same for your timetables.',
      ),
    },
    tailoring: ['The ticket shop comes first', 'Accessibility work has its own line'],
  },
  Formhouse: {
    texts: {
      channel: 'ats',
      form_url: 'https://formhouse.example/apply',
      questions: [
        whyUs('Nobody chooses a town hall’s form, so it has to work for all. I like that duty.'),
        {
          label: 'A piece of work that you are proud of',
          answer: 'A seat map that can be used with a keyboard and a screen reader.',
          optional: true,
          character_limit: null,
        },
      ],
    },
    tailoring: ['The design system comes first'],
  },
  Tidewright: {
    texts: {
      channel: 'ats',
      form_url: 'https://tidewright.example/apply',
      questions: [whyUs('I like charts that somebody’s day depends on, and I live next door.')],
    },
    tailoring: ['Charts and speed come first'],
  },
};

/**
 * Each inner list is a page and each string a line; an empty string leaves a blank line between
 * sections.
 */
const cvPages = [
  [
    'CURRICULUM VITAE',
    'Senior front-end developer, Hamburg',
    '',
    'Ticket shop, four years',
    'Led the design system that five teams build with.',
    'Made the seat map usable by keyboard and screen reader.',
    '',
    'Map studio, four years',
    'Charts and maps for newspapers.',
  ],
  ['Education', 'Media and computer science', '', 'Languages', 'German, English, some Portuguese'],
];
