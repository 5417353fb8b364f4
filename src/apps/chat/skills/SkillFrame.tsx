import type { ReactNode } from 'react';
import { useParams } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { usePageTitle } from '#/ui/frame/pageTitle.tsx';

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
