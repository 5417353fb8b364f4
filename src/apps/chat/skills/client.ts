/*
 * Reads and changes the signed-in user's skills on the server and keeps the query cache in step.
 * Each query key holds the user and, except for the list, the skill's name; each change names the
 * keys that it affects. The editor's saves are tied together by a visit id, under which the
 * version id of the last answer is kept for the next save. Reading a skill lays text that is still
 * being sent over the server's answer.
 */
import { type QueryClient, useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { refuseForGood } from '#/api/ApiError.ts';
import { readData, requestData } from '#/api/appData.ts';
import { act, fieldsAt, recordSender } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import { useSave, useWork } from '#/api/useSave.ts';
import { randomId } from '#/platform/randomId.ts';
import {
  type ChatSkill,
  type SkillChange,
  type SkillChangeChoice,
  type SkillText,
  type SkillUses,
  type SkillVersion,
  textOfSkill,
} from './records.ts';

type User = string | undefined;

/**
 * With the user in each key, two accounts in one browser do not share entries. Invalidating
 * matches by prefix, so the version key without an id covers every loaded version of that skill.
 */
export const skillQueryKeys = {
  list: (user: User) => ['chat-skills', user] as const,
  skill: (user: User, name: string) => ['chat-skill', user, name] as const,
  versions: (user: User, name: string) => ['chat-skill-versions', user, name] as const,
  /** Followed by the version's id. */
  version: (user: User, name: string) => ['chat-skill-version', user, name] as const,
  // Not part of skillKeys, so a text save leaves a loaded merge alone. useChooseSkillChange adds
  // this key itself.
  change: (user: User, name: string) => ['chat-skill-change', user, name] as const,
  uses: (user: User, name: string) => ['chat-skill-uses', user, name] as const,
};

const skills = '/api/v1/ai/chat/skills';
const skillUrl = (name: string) => serverPath`/api/v1/ai/chat/skills/${name}`;

/** Any reply may use a skill, so screens that show how often refetch it when they open. */
const withUses = { staleTime: 0 };

const skillsQuery = () =>
  userQuery(skillQueryKeys.list, ({ signal }) => readData<ChatSkill[]>(skills, signal));

export const useSkills = () => useQuery(skillsQuery());

/**
 * Has the same key as useSkills and so shares its cache entry: cached skills show at once while a
 * refetch runs.
 */
export const useSkillsWithUses = () => useQuery({ ...skillsQuery(), ...withUses });

/** Queries a path below one skill. Disabled without the skill's name. */
const skillQuery = <Data>(
  key: 'skill' | 'versions' | 'change',
  name: string,
  below = '',
  enabled = true,
) =>
  userQuery(
    (user) => skillQueryKeys[key](user, name),
    ({ signal }) => readData<Data>(skillUrl(name) + below, signal),
    enabled && name !== '',
  );

export const useSkill = (name: string) =>
  useAsLeft({ ...skillQuery<ChatSkill>('skill', name), ...withUses }, skillAsLeft, skills);

/** Whoever comes back to its text goes on from there. */
const skillAsLeft = (skill: ChatSkill, { sent }: OnTheirWay): ChatSkill => {
  const edits = sent<Partial<SkillTextEdit>>(skillUrl(skill.name));
  // A visit marks an edit from the text editor; removing an override or choosing on a change names
  // the same address without one. Of several such edits the newest wins, and its fields replace
  // those of the skill.
  const last = edits.findLast(({ visit }) => visit);
  return last ? { ...skill, ...last.to } : skill;
};

/**
 * An omitted flag arrives as undefined, for which the default of true in skillQuery applies.
 */
export const useSkillVersions = (name: string, enabled?: boolean) =>
  useQuery(skillQuery<SkillVersion[]>('versions', name, '/versions', enabled));

/**
 * Without an id the query stays disabled, so the hook can be called before a version is picked.
 */
export const useSkillVersion = (name: string, id = '') =>
  useQuery(
    userQuery(
      (user) => [...skillQueryKeys.version(user, name), id],
      ({ signal }) =>
        readData<SkillVersion & { body: string }>(
          skillUrl(name) + serverPath`/versions/${id}`,
          signal,
        ),
      Boolean(name && id),
    ),
  );

/**
 * With retry off, a failure is reported right away, where each further try would wait for another
 * merge.
 */
export function useSkillChange(name: string) {
  return useQuery({
    ...skillQuery<SkillChange>('change', name, '/change'),
    retry: false,
    // Merging takes the assistant a while.
    refetchOnWindowFocus: false,
    // The choice is made while this is on screen, and Back must not offer it again.
    gcTime: 0,
  });
}

export function useSkillUses(name: string) {
  // This query is not built with userQuery, so the user's id goes into the key by hand, and the
  // query waits until there is one.
  const user = useCurrentUser()?.id;
  return useInfiniteQuery({
    queryKey: skillQueryKeys.uses(user, name),
    queryFn: ({ signal, pageParam: page }) =>
      readData<SkillUses>(`${skillUrl(name)}/uses`, signal, { page }),
    initialPageParam: 1,
    // A null or missing next_page ends the list.
    getNextPageParam: (last) => last.next_page,
    enabled: Boolean(user && name),
    ...withUses,
  });
}

/** The queries to refetch after a skill has changed. */
const skillKeys = (user: User, name: string) =>
  (['list', 'skill', 'versions', 'version', 'uses'] as const).map((key) =>
    skillQueryKeys[key](user, name),
  );

/**
 * Resolves once the queries in use have been refetched; those not on screen are only marked as
 * stale.
 */
export const invalidateSkillQueries = (cache: QueryClient, user: User, name: string) =>
  Promise.all(skillKeys(user, name).map((queryKey) => cache.invalidateQueries({ queryKey })));

export interface SkillFiles {
  /** The contents of the SKILL.md. */
  text: string;
  /** The paths of the other dropped files. */
  other_files: string[];
}

export function importSkill(data: SkillFiles): Promise<{ skill: ChatSkill; left_out: number }> {
  return requestData({ url: `${skills}/import`, method: 'POST', data });
}

/**
 * Takes the promise of the files and not the files, so that reading the drop is part of the work:
 * a drop without a SKILL.md fails on the same path as a refused upload.
 */
export function useImportSkill() {
  const user = useCurrentUser()?.id;
  return useWork((reading: Promise<SkillFiles>) => reading.then(importSkill).catch(refuseForGood), {
    changes: skillQueryKeys.list(user),
    // The name comes from the answer, since the upload does not send one. With void the refetch is
    // not waited for.
    store: ({ skill }, _sent, cache) => void invalidateSkillQueries(cache, user, skill.name),
    reasonOf: ({ detail, message }) => detail ?? message,
  });
}

/** The saves of one visit to the editor make one version: each names that of the last answer. */
const versionOfVisit = new Map<string, string>();

interface SkillTextEdit extends Edit<SkillText> {
  url: string;
  visit: string;
}

/**
 * The version id is looked up inside put and not stored in the edit, so the request names the
 * latest id known when it is built. The first save of a visit finds none.
 */
const changeText = recordSender('chat/skill-text', ({ url, visit }: SkillTextEdit) => ({
  read: () => fieldsAt({ read: url }, textOfSkill),
  put: (text) => ({
    url: `${url}/text`,
    method: 'PUT',
    data: { ...text, version_id: versionOfVisit.get(visit) },
  }),
  texts: ['description', 'body'],
}));

export function useSaveSkillText({ name, title }: ChatSkill) {
  const user = useCurrentUser()?.id;
  // useState calls randomId once per mount, so all saves of a mounted editor share one visit, and
  // opening it again starts another.
  const [visit] = useState(randomId);
  return useSave<Edit<SkillText>, { version_id?: string }>(
    (edit) => changeText({ url: skillUrl(name), visit, ...edit }),
    {
      source: `skill ${name}`,
      changes: skillKeys(user, name),
      store: ({ version_id }) => version_id && versionOfVisit.set(visit, version_id),
      ifFailed: `Could not save the skill “${title}”.`,
      textOf: ({ to }) => [to.title, to.description, to.body].join('\n\n'),
    },
  );
}

export const useRemoveSkillOverride = (name: string) =>
  useSave(
    () =>
      act({
        url: `${skillUrl(name)}/override/remove`,
        read: skillUrl(name),
        from: { source: 'override' },
        to: { source: 'ostrel' },
      }),
    {
      changes: skillKeys(useCurrentUser()?.id, name),
      // Its button is only there as long as there is an override: it leads on before it goes.
      waitsForReads: false,
      ifFailed: `Could not remove your override of ${name}.`,
    },
  );

/**
 * The choice goes out with the id of the shipped version it was made on. Whatever the choice, even
 * 'keep', has_ostrel_update is to go from true to false, and with it the dot on the versions
 * button.
 */
export function useChooseSkillChange(name: string) {
  const user = useCurrentUser()?.id;
  const change = skillQueryKeys.change(user, name);
  return useSave(
    (data: { choice: SkillChangeChoice; ostrel_version_id: string }) =>
      act({
        url: `${skillUrl(name)}/change`,
        data,
        read: skillUrl(name),
        from: { has_ostrel_update: true },
        to: { has_ostrel_update: false },
      }),
    {
      changes: [...skillKeys(user, name), change],
      deletes: change,
      reasonOf: ({ status, detail }) =>
        status === 409
          ? 'This change has moved on. Reloading the latest text.'
          : (detail ?? undefined),
      ifFailed: `Could not save your choice for the skill ${name}.`,
    },
  );
}
