import {
  type QueryClient,
  useInfiniteQuery,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData, requestData, useWrite } from '#/api/appData.ts';
import { onNewest } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { userQuery } from '#/api/userQuery.ts';
import type {
  ChatSkill,
  SkillChange,
  SkillChangeChoice,
  SkillText,
  SkillUses,
  SkillVersion,
} from './records.ts';

type User = string | undefined;

export const skillQueryKeys = {
  list: (user: User) => ['chat-skills', user] as const,
  skill: (user: User, name: string) => ['chat-skill', user, name] as const,
  versions: (user: User, name: string) => ['chat-skill-versions', user, name] as const,
  /** Followed by the version's id. */
  version: (user: User, name: string) => ['chat-skill-version', user, name] as const,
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
  useQuery({ ...skillQuery<ChatSkill>('skill', name), ...withUses });

export const useSkillVersions = (name: string, enabled?: boolean) =>
  useQuery(skillQuery<SkillVersion[]>('versions', name, '/versions', enabled));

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

export function useSkillChange(name: string) {
  return useQuery({
    ...skillQuery<SkillChange>('change', name, '/change'),
    retry: false,
    // The choice is made while this is on screen, and Back must not offer it again.
    gcTime: 0,
  });
}

export function useSkillUses(name: string) {
  const user = useCurrentUser()?.id;
  return useInfiniteQuery({
    queryKey: skillQueryKeys.uses(user, name),
    queryFn: ({ signal, pageParam: page }) =>
      readData<SkillUses>(`${skillUrl(name)}/uses`, signal, { page }),
    initialPageParam: 1,
    getNextPageParam: (last) => last.next_page,
    enabled: Boolean(user && name),
    ...withUses,
  });
}

export async function invalidateSkillQueries(cache: QueryClient, user: User, name: string) {
  const { list, skill, versions, version, uses, change } = skillQueryKeys;
  await Promise.all(
    [list, skill, versions, version, uses].map((key) =>
      cache.invalidateQueries({ queryKey: key(user, name) }),
    ),
  );
  // Not refetched: once a choice is made, the server no longer has the change.
  cache.removeQueries({ queryKey: change(user, name), type: 'inactive' });
}

/** Returns a function that refetches everything that a change to one skill affects. */
export function useSkillRefresh(): (name: string) => Promise<void> {
  const cache = useQueryClient();
  const user = useCurrentUser()?.id;
  return (name) => invalidateSkillQueries(cache, user, name);
}

export interface SkillFiles {
  /** The contents of the SKILL.md. */
  text: string;
  /** The paths of the other dropped files. */
  other_files: string[];
}

export function importSkill(data: SkillFiles): Promise<{ skill: ChatSkill; left_out: number }> {
  return requestData({ url: `${skills}/import`, method: 'POST', data });
}

export function useImportSkill() {
  const refresh = useSkillRefresh();
  return useWrite(async (reading: Promise<SkillFiles>) => importSkill(await reading), {
    changes: [],
    onSaved: (_sent, { skill }) => void refresh(skill.name),
  });
}

/** Passing on the `version_id` of the last answer joins the saves of one visit into one version. */
export function saveSkillText(
  name: string,
  data: SkillText & { version_id?: string | undefined },
): Promise<{ version_id: string }> {
  return requestData({ url: `${skillUrl(name)}/text`, method: 'PUT', data });
}

export const changeSkillText = (name: string, version_id: string | undefined) =>
  onNewest<SkillText, { version_id: string }>({
    read: async () => {
      const { title, description, body } = await readData<ChatSkill>(skillUrl(name));
      return { title, description, body };
    },
    put: (text) => saveSkillText(name, { ...text, version_id }),
    texts: ['description', 'body'],
  });

export function removeSkillOverride(name: string): Promise<unknown> {
  return apiRequest({ url: `${skillUrl(name)}/override/remove`, method: 'POST' });
}

/** Resolves to whether the override was removed: `prepare` may refuse. */
export function useRemoveSkillOverride(name: string, prepare = async () => true) {
  const refresh = useSkillRefresh();
  return useWrite(
    async () => {
      if (!(await prepare())) return false;
      await removeSkillOverride(name);
      await refresh(name);
      return true;
    },
    { changes: [] },
  );
}

export function useChooseSkillChange(name: string) {
  const refresh = useSkillRefresh();
  return useWrite(
    async (data: { choice: SkillChangeChoice; ostrel_version_id: string }) => {
      await apiRequest({ url: `${skillUrl(name)}/change`, method: 'POST', data });
      await refresh(name);
    },
    { changes: [] },
  );
}
