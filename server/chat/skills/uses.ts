/*
 * Counts how often skills were used, by reading the stored replies instead of keeping counters.
 * The constructor goes through the user's chats once and groups the uses by skill name, newest
 * first. page() derives the totals, the weekly counts and one page of the list from these groups,
 * and count() uses its first page to complete a skill. An instance shows the state at its
 * creation, so replies stored later need a new one.
 */
import { type ChatMessage, compareTexts, formatChatTitle } from '#/apps/chat/records.ts';
import type { ChatSkill, SkillUse, SkillUses } from '#/apps/chat/skills/records.ts';
import { mondayOf } from '#/ui/dates/calendar.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { dayIn, daysBetween } from '../../days.ts';
import type { Services } from '../../family.ts';
import { chatsOf, messagesOf } from '../chats.ts';
import type { Skill } from './skills.ts';

const weeks = 8;
const pageSize = 20;

/** Where a user's skills were used, according to the stored replies. */
export class Uses {
  private readonly bySkill = new Map<string, SkillUse[]>();
  private readonly firstWeek: string;
  private readonly zone: string;

  constructor({ store, now, zone }: Services, owner: string) {
    this.zone = zone;
    // The Monday seven weeks before this week's, so that the current, unfinished week is the
    // eighth.
    this.firstWeek = addDays(mondayOf(dayIn(now(), zone)), -7 * (weeks - 1));
    for (const chat of chatsOf(store, owner).list()) {
      const messages = messagesOf(store, owner, chat.id).list();
      messages.forEach(({ id, created_at, skills_loaded }, index) => {
        // A message that loaded two skills counts as a use of both, each with the same saved
        // items.
        for (const { name, version_label } of skills_loaded ?? []) {
          const uses = this.bySkill.get(name) ?? [];
          this.bySkill.set(name, uses);
          uses.push({
            ...{ id: `${id}-${name}`, session_id: chat.id, message_id: id },
            ...{ chat_title: formatChatTitle(chat), created_at, version_label },
            items: savedFrom(messages, index),
          });
        }
      });
    }
    for (const uses of this.bySkill.values()) {
      // count() takes last_used_at from the first use, so the newest must lead.
      uses.sort((a, b) => compareTexts(b.created_at, a.created_at));
    }
  }

  /** The skill with its counts. */
  count = (skill: Skill): ChatSkill => {
    // last_used_at comes from the full list and can be set while total_uses is 0, when the last
    // use is older than eight weeks.
    const { total_uses, weekly_counts, uses } = this.page(skill.name, 1);
    return { ...skill, total_uses, weekly_counts, last_used_at: uses[0]?.created_at ?? null };
  };

  /** The list contains every use; the totals are those of the last eight weeks. */
  page(name: string, page: number, overriddenSince?: string): SkillUses {
    const all = this.bySkill.get(name) ?? [];
    // Uses before the first week have a negative week number.
    const recent = all.filter((use) => this.weekOf(use.created_at) >= 0);
    const recentWeeks = recent.map((use) => Math.floor(this.weekOf(use.created_at)));
    const items = recent.flatMap((use) => use.items);
    const kinds = new Set(items.map(({ kind }) => kind));
    const overridden = recent.filter(({ version_label }) => version_label === 'Your override');
    // saved_kind falls back to 'item' if there are none or their kinds differ. With 21 uses, page
    // 1 returns 20 and next_page 2; page 2 returns the last one and null.
    return {
      total_uses: recent.length,
      items_saved: items.length,
      saved_kind: (kinds.size === 1 && items[0]?.kind) || 'item',
      override_uses: overriddenSince ? overridden.length : null,
      weekly_counts: Array.from(
        { length: weeks },
        (_, week) => recentWeeks.filter((used) => used === week).length,
      ),
      first_week: this.firstWeek,
      override_week: overriddenSince ? Math.max(0, this.weekOf(overriddenSince)) : null,
      uses: all.slice((page - 1) * pageSize, page * pageSize),
      next_page: all.length > page * pageSize ? page + 1 : null,
    };
  }

  private weekOf(instant: string): number {
    // Fractions are kept: a Wednesday in the third week is 16 days in, about 2.29. Rounded down
    // this is bar 2, while override_week uses it as it is, to mark a point within the week.
    return daysBetween(this.firstWeek, dayIn(instant, this.zone)) / 7;
  }
}

/** Everything that a reply saved, starting at one of its messages. */
function savedFrom(messages: ChatMessage[], index: number): SkillUse['items'] {
  // A reply can span several assistant messages in a row; the next message of another role ends
  // it. Items saved before the skill was loaded are not included.
  let end = index;
  while (messages[end]?.role === 'assistant') end += 1;
  return messages
    .slice(index, end)
    .flatMap(({ attachments }) => attachments?.items ?? [])
    .map(({ kind, href, title }) => ({ kind, href, title }));
}
