/*
 * The rules and wording for applications, free of React and of state. The functions derive texts,
 * links and yes-or-no answers from a role, its files or its application, so that the pages,
 * dialogs and the email hook agree on them.
 */
import {
  type ApplicationTexts,
  httpUrlOrNull,
  type JobRole,
  latestFile,
  type RoleFile,
  type SentApplication,
} from '../records.ts';
import { roleAtCompany } from '../texts.ts';

/** "Tailored CV and one answer ready", or undefined if nothing is ready. */
export function applicationReadiness({
  files,
  application,
}: Pick<JobRole, 'files' | 'application'>): string | undefined {
  const cv = latestFile(files);
  // Blank answers don't count as ready, and without an application the number is 0.
  const answers = application?.questions.filter(({ answer }) => answer.trim()).length ?? 0;
  // Parts that aren't ready are falsy and get filtered out. A tailored CV, two answers and an
  // email text give "Tailored CV and 2 answers and email ready".
  const ready = [
    cv && (cv.made_by === 'ostrel' ? 'Tailored CV' : 'Your CV'),
    answers > 0 && answerCountText(answers),
    application?.channel === 'email' && application.materials_md?.trim() && 'email',
  ].filter(Boolean);
  return ready.length > 0 ? `${ready.join(' and ')} ready` : undefined;
}

export function applicationMailtoLink(application: ApplicationTexts): string {
  const { email_address, email_subject, materials_md } = application;
  // Encoding keeps the parts apart: "R&D" becomes "R%26D", where a bare "&" would end the subject.
  // Null becomes empty text.
  const [to, subject, body] = [email_address, email_subject, materials_md].map((text) =>
    encodeURIComponent(text ?? ''),
  );
  return `mailto:${to}?subject=${subject}&body=${body}`;
}

/** Where an application is sent: the mail program, or the employer's form. */
export const applicationLink = (application: ApplicationTexts): string | null =>
  application.channel === 'email'
    ? applicationMailtoLink(application)
    : httpUrlOrNull(application.form_url);

/**
 * An unknown channel gets the plain "Applied", without a claim about the way.
 */
export function appliedByText(channel: ApplicationTexts['channel'] | undefined): string {
  if (channel === 'email') return 'Applied by email';
  return channel === 'ats' ? 'Applied through their form' : 'Applied';
}

export const answerCountText = (count: number) => (count === 1 ? 'one answer' : `${count} answers`);

export const senderOf = ({ sent_by }: SentApplication) => (sent_by === 'you' ? 'you' : 'Ostrel');

/** "1,204 / 1,000 characters" */
export const characterCountText = (answer: string, limit: number): string =>
  `${[...answer].length.toLocaleString('en-GB')} / ${limit.toLocaleString('en-GB')} characters`;

export const editApplicationPrompt = (job: JobRole): string =>
  `Edit the application for ${roleAtCompany(job)}, saved role ${job.uuid}. Read how they take applications and the role's files first.`;

export const roleFileTitle = ({ made_by, name }: RoleFile): string =>
  made_by === 'ostrel' ? 'Tailored for this role' : name;

export const makerOf = ({ made_by }: RoleFile) =>
  made_by === 'ostrel' ? 'By Ostrel' : 'Your upload';

/**
 * Either sign is enough, since `kind` is undefined until the file's record has loaded.
 */
export const isWordFile = ({ name }: RoleFile, kind: string | undefined): boolean =>
  kind === 'word' || /\.docx?$/i.test(name);

/**
 * The limit is inclusive: 4 × 1024 × 1024 = 4,194,304 bytes pass and one more is refused. The type
 * is judged by the ending alone, in upper or lower case.
 */
export const isUsableCv = ({ name, size }: Pick<File, 'name' | 'size'>): boolean =>
  /\.(pdf|docx?)$/i.test(name) && size <= 4 * 1024 * 1024;
