import { createContext, useContext } from 'react';
import type { Issue, IssueSetup } from './records.ts';

/** The part that neither a change of an issue nor a search touches. */
export interface IssuesGround extends IssueSetup {
  /** The `project` parameter; empty for all projects. */
  project: string;
  newIssue: (parent?: Issue) => void;
  stageBranch: (issue: Issue) => void;
  notify: (text: string, undo?: () => void) => void;
}

export interface IssuesContext extends IssuesGround {
  allIssues: Issue[];
  /** With those that only the chosen project's list has. Trees are made of these. */
  issues: Issue[];
  /** Those of the chosen project. A screen takes its own from them, and then `filterIssues`. */
  inProject: Issue[];
  params: URLSearchParams;
  /** Sets a parameter of the address; "reset" ends the search and the filters. */
  change: (key: string, value?: string) => void;
  filtering: boolean;
}

export const GroundContext = createContext<IssuesGround | null>(null);
export const LayoutContext = createContext<IssuesContext | null>(null);

export const useIssuesLayout = (): IssuesContext => inLayout(useContext(LayoutContext));

/** For cards and rows: with this one they are not all drawn again when one issue changes. */
export const useIssuesGround = (): IssuesGround => inLayout(useContext(GroundContext));

function inLayout<T>(context: T | null): T {
  if (!context) throw new Error('Issues must render inside IssuesLayout');
  return context;
}
