import type { ReactNode } from 'react';
import { useParams } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { usePageTitle } from '#/ui/frame/pageTitle.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useSkill } from './client.ts';
import type { ChatSkill } from './records.ts';

interface SkillFrameProps {
  title?: string | undefined;
  narrow?: boolean;
  children: ReactNode;
}

/** The frame of every skill screen. They have no breadcrumbs: each sets its own link back. */
export function SkillFrame({ title = 'Skills', narrow = false, children }: SkillFrameProps) {
  usePageTitle(title);
  return <PageFrame narrow={narrow}>{children}</PageFrame>;
}

export const useSkillName = (): string => useParams().name ?? '';

interface OneSkillProps {
  narrow?: boolean;
  children: (skill: ChatSkill) => ReactNode;
}

/** A screen of the skill that its address names. */
export const OneSkill = ({ narrow = false, children }: OneSkillProps) => (
  <SkillFrame narrow={narrow}>
    <Loaded
      read={useSkill(useSkillName())}
      loading="Loading skill…"
      failed="Could not load this skill."
      canRetry
    >
      {children}
    </Loaded>
  </SkillFrame>
);
