/*
 * Answers requests about job hunting by changing or reading the saved roles and companies. Each
 * script recognises its message with a pattern, finds the records through Roles or Companies, and
 * makes its changes inside a named step, whose result carries an item linking to the changed
 * record. Replies that depend on a step check its status before they claim success. Nothing here
 * opens a web page: names come from the address or the message, and judgements from what is saved.
 */
import type { ChatItem } from '#/apps/chat/records.ts';
import { interestLevelLabel, standingLabels } from '#/apps/jobs/records.ts';
import { capitalised } from '#/ui/kit/texts.ts';
import { dayIn } from '../../days.ts';
import { Companies, type StoredCompany } from '../../jobs/companies.ts';
import type { Judgement } from '../../jobs/lookingFor.ts';
import { Roles, type StoredRole, standingOf } from '../../jobs/roles.ts';
import { setUpWeeklyCheck } from '../../jobs/weeklyCheck.ts';
import { type Asked, call, type Script, say, think } from '../script.ts';

/**
 * The s flag lets the address stand on a later line than the request. It runs up to the next white
 * space.
 */
const advert = /\bsave this advert\b.*?(https?:\/\/\S+)/is;

/** Really saves a role. It can't read the page, so it takes the names from the address. */
const saveAdvert: Script = {
  example: 'Save this advert: https://harbourlight.example/jobs/web-developer',
  // Only an address that parses is accepted, so new URL can't throw in the reply.
  fits: ({ text }) => URL.canParse(advert.exec(text)?.[1] ?? ''),
  *reply({ services, owner, text }) {
    const url = advert.exec(text)?.[1] ?? '';
    const roles = new Roles(services.store, owner);
    // Checked before anything is added, so that the same address doesn't become a second role.
    const [known] = roles.withAddress(url);
    if (known) return void (yield say(`That advert is saved already, as **${known.title}**.`));

    const { hostname, pathname, origin } = new URL(url);
    // The part before the last dot names the company: both harbourlight.example and
    // jobs.harbourlight.example give "Harbourlight". A host without a dot is used whole.
    const name = titled(hostname.split('.').at(-2) ?? hostname);
    // Takes the last part of the path with three letters in a row, which skips numeric ids:
    // /jobs/web-developer/12345 gives "Web developer". If no part has them, the title is "Role".
    const title = titled(pathname.split('/').findLast((part) => /[a-z]{3}/i.test(part)) ?? 'Role');
    yield think('I cannot open the page. The address has to name the role and the company.');
    const step = yield call('save_job', { title, company: name, url }, () => {
      const { companies } = roles;
      // A company that is saved under this name is reused. Otherwise it is added first, because
      // the role needs its uuid.
      const company = companies.named(name) ?? companies.add({ name, website: origin });
      const first_seen_on = dayIn(services.now(), services.zone);
      const role = roles.add({ title, url, company_uuid: company.uuid, first_seen_on });
      return { output: { uuid: role.uuid }, item: roleItem(role, 'created') };
    });
    yield say(
      step?.status === 'ok'
        ? `I saved **${title}** at ${name}. I cannot read adverts, so it is not judged yet.`
        : `I could not save that. ${step?.error}`,
    );
  },
};

const newCompany = /^add (.{1,200}?) as a company\b/i;

const addCompany: Script = {
  example: 'Add Harbourlight as a company',
  fits: ({ text }) => newCompany.test(text),
  *reply({ services, owner, text }) {
    const name = newCompany.exec(text)?.[1]?.trim() ?? '';
    const { companies } = new Roles(services.store, owner);
    // Looked up before the step, so a known name doesn't lead to a second company.
    if (companies.named(name)) return void (yield say(`**${name}** is saved already.`));
    yield call('save_company', { name }, () => {
      const company = companies.add({ name });
      return { output: { uuid: company.uuid }, item: companyItem(company, 'created') };
    });
    yield say(`**${name}** is on “To look at”. I have no internet to look into it.`);
  },
};

const toJudge = /^judge (.+?) against my flags/i;

const judge: Script = {
  example: 'Judge my saved roles against my flags',
  fits: ({ text }) => toJudge.test(text),
  *reply({ services, owner, text }) {
    const roles = new Roles(services.store, owner);
    const { companies } = roles;
    const subject = toJudge.exec(text)?.[1]?.toLowerCase() ?? '';
    // "My saved roles" means those that are not judged yet and still to be decided. Any other
    // subject must equal the full name of a role, ignoring case, and then it is judged again even
    // if it was before.
    const wanted = roles
      .list()
      .filter((role) =>
        subject.startsWith('my saved roles')
          ? !role.judged_at && standingOf(role) === 'to_decide'
          : roles.nameOf(role).toLowerCase() === subject,
      );
    // Joins the company named by the subject, if there is one, with the companies of the chosen
    // roles. The Set makes sure that a company with three such roles is judged once.
    const theirs = new Set(
      [companies.named(subject)?.uuid ?? [], wanted.map((role) => role.company_uuid)].flat(),
    );
    // Every chosen role adds its company, so an empty set also means that no role was found.
    if (theirs.size === 0) return void (yield say('I found nothing to judge.'));

    // Taken once, so all judgements of this reply carry the same time.
    const now = services.now().toISOString();
    yield think('I judge by looking for the words of each flag in what is saved.');
    for (const uuid of theirs) {
      yield call('save_company', { name: companies.get(uuid).name }, () => ({
        output: { uuid },
        item: companyItem(companies.judge(uuid, now), 'updated'),
      }));
    }
    for (const { uuid, title } of wanted) {
      yield call('save_job', { title }, () => ({
        output: { uuid },
        item: roleItem(roles.judge(uuid, now), 'updated'),
      }));
    }
    // The roles are fetched again, because those in wanted were read before the judging and lack
    // its score and summary.
    const verdicts = wanted.map(({ uuid }) => {
      const role = roles.get(uuid);
      return `- **${roles.nameOf(role)}**, ${role.fit_score?.toFixed(1)}. ${role.assessment?.summary}`;
    });
    yield say('I looked for the words of your flags in what is saved.');
    // A company that was judged without any role leaves this list empty, and then no second
    // message follows.
    if (verdicts.length > 0) yield say(verdicts.join('\n'));
  },
};

const weeklyChecking: Script = {
  fits: ({ text }) => /\bset up weekly checking\b/i.test(text),
  *reply({ services, owner, chatId }) {
    // The follow-up behind the weekly check belongs to this chat, so its id is passed along.
    const step = yield call('record_watch_session', {}, () => ({
      output: setUpWeeklyCheck(services, owner, chatId),
    }));
    yield say(
      step?.status === 'ok'
        ? 'This chat is now your weekly check, on **Mondays at 08:00**. Here it comes back on time, but reads no careers pages.'
        : `I could not set that up. ${step?.error}`,
    );
  },
};

const wrongFlag = /^the (.+?) flag on (.+?) is not right\b/i;

/** Really removes the finding. */
const correctFlag: Script = {
  fits: ({ text }) => wrongFlag.test(text),
  *reply({ services, owner, text }) {
    // "The Remote flag on Harbourlight is not right" gives the name "Remote" and the subject
    // "Harbourlight".
    const [, name = '', subject = ''] = wrongFlag.exec(text) ?? [];
    const roles = new Roles(services.store, owner);
    const { companies } = roles;
    // Flags and roles are compared exactly here, including upper and lower case.
    const flag = companies.lookingFor.flags.list().find((one) => one.name === name);
    const role = roles.list().find((one) => roles.nameOf(one) === subject);
    const company = companies.named(subject);
    // Builds the change for a role or a company alike: all its findings except those of this flag.
    // Only found is replaced, which is why the score stays as it was.
    const without = ({ found }: Judgement) => ({
      found: found.filter((finding) => finding.flag !== flag?.uuid),
    });
    // A role comes first if a role and a company both match the subject.
    if (flag && role) {
      yield call('save_job', { title: role.title }, () => ({
        output: { uuid: role.uuid },
        item: roleItem(roles.change(role.uuid, without(role)), 'updated'),
      }));
    } else if (flag && company) {
      yield call('save_company', { name: company.name }, () => ({
        output: { uuid: company.uuid },
        item: companyItem(companies.change(company.uuid, without(company)), 'updated'),
      }));
    } else return void (yield say('I found no such flag there.'));
    yield say(
      `I took **${name}** off ${subject}. Fit scores stay until you have them judged again.`,
    );
  },
};

const findCareersPages: Script = {
  fits: ({ text }) => /^find and save careers pages\b/i.test(text),
  *reply() {
    yield say('I have no internet to look for careers pages, so nothing was saved.');
  },
};

/**
 * Gives undefined if the text holds no uuid after "saved role", so it serves both as a test in
 * fits and as the lookup key.
 */
const savedRole = (text: string) => /\bsaved role ([\da-f-]{36})/i.exec(text)?.[1];

/**
 * The role is undefined if it was deleted after the draft was written, so callers must check it
 * before use.
 */
function roleIn({ services, owner, text }: Asked) {
  const roles = new Roles(services.store, owner);
  return { roles, role: roles.list().find(({ uuid }) => uuid === savedRole(text)) };
}

/** Really prepares an application, from what the user has written about themselves. */
const prepareApplication: Script = {
  // Drafts to edit an application land here as well, and get the answer that it can't be
  // rewritten.
  fits: ({ text }) => /^(prepare|edit) the application\b/i.test(text) && Boolean(savedRole(text)),
  *reply(asked) {
    const { roles, role } = roleIn(asked);
    if (!role) return void (yield say('That role is no longer saved.'));
    // A channel marks an application that is prepared already. Stopping here keeps it from being
    // prepared a second time.
    if (role.application?.channel) {
      yield say(
        'It is prepared already, and I cannot rewrite it. You can upload a CV of your own.',
      );
      return;
    }
    yield think('I cannot read how they take applications. I take the advert for their form.');
    yield call('update_job_application', { title: role.title }, () => ({
      output: { uuid: role.uuid },
      item: roleItem(roles.prepare(role.uuid), 'updated'),
    }));
    yield say(
      'I prepared one answer from “About you”. Open the role and press **Apply** to add a CV.',
    );
  },
};

const asksAbout = /^tell me about (.+?)\.?$/i;

const tellAboutRole: Script = {
  fits: ({ text }) => /^tell me about\b/i.test(text) && Boolean(savedRole(text)),
  *reply(asked) {
    const { roles, role } = roleIn(asked);
    if (!role) return void (yield say('That role is no longer saved.'));
    const standing = standingLabels[standingOf(role)];
    yield say(`**${roles.nameOf(role)}** stands at “${standing}”.`);
    // A role without an assessment can still be asked about, and only its standing is known then.
    yield say(role.assessment?.summary ?? 'It has not been judged yet.');
  },
};

const companyIn = ({ services, owner, text }: Asked) =>
  new Companies(services.store, owner).named(asksAbout.exec(text)?.[1] ?? '');

const tellAboutCompany: Script = {
  // The company is looked up before the script accepts, so "Tell me about" anything that isn't a
  // saved company is not claimed here.
  fits: (asked) => asksAbout.test(asked.text) && companyIn(asked) !== undefined,
  *reply(asked) {
    // Looked up again, since fits passes on nothing but yes or no.
    const company = companyIn(asked);
    if (!company) return;
    yield say(`**${company.name}** is on “${interestLevelLabel(company.shelf)}”.`);
    // Research is preferred to the short description, and either may be absent.
    yield say(company.research_md ?? company.does ?? 'Nothing more is saved about it.');
  },
};

export const jobScripts = [
  saveAdvert,
  addCompany,
  judge,
  weeklyChecking,
  correctFlag,
  findCareersPages,
  prepareApplication,
  tellAboutRole,
  tellAboutCompany,
];

/** "web-developer" as "Web developer" */
function titled(slug: string): string {
  // The file ending goes first, then separators become spaces: "web_developer%20senior.html"
  // becomes "Web developer senior". The result is cut to 120 characters, and a part with nothing
  // left becomes "Unnamed".
  const words =
    slug
      .replace(/\.\w+$/, '')
      .replace(/%20|[-_+]/g, ' ')
      .trim()
      .slice(0, 120) || 'Unnamed';
  return capitalised(words);
}

const roleItem = ({ uuid, title }: StoredRole, action: ChatItem['action']): ChatItem => ({
  kind: 'job',
  action,
  id: uuid,
  title,
  href: `/jobs/roles/${uuid}`,
});

const companyItem = ({ uuid, name }: StoredCompany, action: ChatItem['action']): ChatItem => ({
  kind: 'job_company',
  action,
  id: uuid,
  title: name,
  href: `/jobs/companies/${uuid}`,
});
