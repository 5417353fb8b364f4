import { createContext, useContext } from 'react';
import type { Issue, IssueSetup } from './records.ts';

/** The part of the context that neither a changed issue nor a search affects. */
export interface IssuesGround extends IssueSetup {
  /** The `project` parameter of the address; empty for all projects. */
  project: string;
  newIssue: (parent?: Issue) => void;
  stageBranch: (issue: Issue) => void;
  notify: (text: string, undo?: () => void) => void;
}

export interface IssuesContext extends IssuesGround {
  allIssues: Issue[];
  /** All issues, including any that only the chosen project's list has. Used for building trees. */
  issues: Issue[];
  /** The issues of the chosen project. A screen selects its own, and then applies `filterIssues`. */
  inProject: Issue[];
  /** Of that project too, but still on their way to the server: drawn in lists, and never offered as a choice. */
  coming: Issue[];
  params: URLSearchParams;
  /** Sets a parameter of the address; "reset" clears the search and the filters. */
  change: (key: string, value?: string) => void;
  filtering: boolean;
}

export const GroundContext = createContext<IssuesGround | null>(null);
export const LayoutContext = createContext<IssuesContext | null>(null);

export const useIssuesLayout = (): IssuesContext => inLayout(useContext(LayoutContext));

/** For cards and rows: with this context, a changed issue doesn't re-render all of them. */
export const useIssuesGround = (): IssuesGround => inLayout(useContext(GroundContext));

function inLayout<T>(context: T | null): T {
  if (!context) throw new Error('Issues must render inside IssuesLayout');
  return context;
}
