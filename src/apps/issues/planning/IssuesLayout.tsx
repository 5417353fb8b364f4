/*
 * Reads the setup and the issues, then hands them to the screens below through two contexts. The
 * ground holds the setup and the actions that open dialogs and notices, and the layout context
 * adds the issues and the address parameters. The dialogs and the undo notice live here, so any
 * screen can open them through a context. The filters are kept in the address, and `change` is the
 * way to alter them.
 */
import { useDeferredValue, useMemo, useState } from 'react';
import { Outlet, useLocation, useNavigate, useSearchParams } from 'react-router';
import { errorText } from '#/api/ApiError.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import frame from '#/ui/frame/PageFrame.module.css';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { UndoNotice } from '#/ui/page/UndoNotice.tsx';
import { useNewIssues } from '../client.ts';
import { useIssueCollection, useIssueSetup } from '../collections.ts';
import { GroundContext, type IssuesGround, LayoutContext } from '../issuesContext.ts';
import type { Issue, IssueSetup } from '../records.ts';
import { issueWithId } from '../tree.ts';
import { changedParams, isFiltering } from './filters.ts';
import { IssueSaveError } from './IssueSaveError.tsx';
import { NewIssueDialog } from './NewIssueDialog.tsx';
import { StageBranchDialog } from './StageBranchDialog.tsx';

/** Loads the setup and the issues once for all screens. */
export function IssuesLayout() {
  const project = useSearchParams()[0].get('project') ?? '';
  const setup = useIssueSetup();
  const all = useIssueCollection();
  const ofProject = useIssueCollection(project);
  // Without a project, an error in the third read isn't reported as a failure.
  const reads = project ? [setup, all, ofProject] : [setup, all];
  const failure = reads.find((read) => read.error)?.error;
  // While the project's list is refetched, an older copy would bring back issues deleted since.
  const isOutdated = ofProject.isFetching && ofProject.dataUpdatedAt <= all.dataUpdatedAt;
  // Deferred, so that the first screen is rendered in slices that don't block keys and presses.
  const isRead = useDeferredValue(reads.every((read) => read.data));
  return (
    <div className={frame.page}>
      <IssueSaveError />
      <Loaded
        read={{
          data:
            isRead && setup.data && all.data && ofProject.data
              ? {
                  setup: setup.data,
                  allIssues: all.data,
                  ofProject: isOutdated ? all.data : ofProject.data,
                }
              : undefined,
          isError: Boolean(failure),
          refetch: () => reads.map((read) => read.refetch()),
        }}
        loading="Loading issues…"
        failed={errorText(failure, 'Could not load issues.')}
        canRetry
      >
        {(data) => <LoadedLayout {...data} project={project} />}
      </Loaded>
    </div>
  );
}

/**
 * Tells records that the server knows from those that so far have only a local id.
 */
const isSaved = ({ id }: { id: number }) => !isUnsaved(id);

interface LoadedLayoutProps {
  setup: IssueSetup;
  allIssues: Issue[];
  ofProject: Issue[];
  project: string;
}

function LoadedLayout({ setup, allIssues, ofProject, project }: LoadedLayoutProps) {
  // The parent is wrapped in an object because it may be undefined: `{ parent: undefined }` opens
  // the dialog for an issue without a parent, while plain undefined means that it is closed.
  const [creating, setCreating] = useState<{ parent: Issue | undefined }>();
  const [branch, setBranch] = useState<Issue>();
  const [notice, setNotice] = useState<{ text: string; undo: (() => void) | undefined }>();

  // Kept apart from the lists, so components that use only the ground aren't rendered again
  // whenever an issue changes.
  const ground = useMemo(
    (): IssuesGround => ({
      ...setup,
      // No issue can have them before the server does.
      projects: setup.projects.filter(isSaved),
      issueTypes: setup.issueTypes.filter(isSaved),
      project,
      newIssue: (parent) => setCreating({ parent }),
      stageBranch: setBranch,
      // There is one notice at a time, and a new one replaces the last together with its undo.
      notify: (text, undo) => setNotice({ text, undo }),
    }),
    [setup, project],
  );
  // The project's list may hold issues that the full list lacks, and these are appended. If the
  // full list has 1 and 2 and the project's has 2 and 9, `issues` is 1, 2, 9. With nothing missing
  // the same array is passed on, not a copy. `allIssues` stays without the additions.
  const lists = useMemo(() => {
    const missing = ofProject.filter(({ id }) => !issueWithId(id, allIssues));
    const issues = missing.length ? [...allIssues, ...missing] : allIssues;
    // The project comes from the address as text, so the numeric id is converted before comparing.
    const inProject = project
      ? issues.filter(({ project_id }) => String(project_id) === project)
      : issues;
    return { allIssues, issues, inProject };
  }, [allIssues, ofProject, project]);

  const coming = useNewIssues(allIssues, project);
  const [params] = useSearchParams();
  const { state } = useLocation();
  const navigate = useNavigate();
  const context = useMemo(
    () => ({
      ...ground,
      ...lists,
      coming,
      params,
      filtering: isFiltering(params),
      change: (key: string, value?: string) => {
        // From the browser, since the router may not know of the latest change yet.
        const search = changedParams(window.location.search, key, value).toString();
        // Replacing the entry keeps Back from stepping through each filter change. The location's
        // `state` has to be passed again, or the navigation would drop it.
        navigate({ search }, { replace: true, state });
      },
    }),
    [ground, lists, coming, params, navigate, state],
  );

  // Runs the notice's own undo, then closes it. The notice gets this handler only if the caller of
  // `notify` gave an undo.
  const undo = () => {
    notice?.undo?.();
    setNotice(undefined);
  };
  return (
    <GroundContext value={ground}>
      <LayoutContext value={context}>
        <Outlet />
        {creating && (
          <NewIssueDialog parent={creating.parent} onClose={() => setCreating(undefined)} />
        )}
        {branch && <StageBranchDialog issue={branch} onClose={() => setBranch(undefined)} />}
        {notice && (
          <UndoNotice floating onUndo={notice.undo && undo} onDismiss={() => setNotice(undefined)}>
            {notice.text}
          </UndoNotice>
        )}
      </LayoutContext>
    </GroundContext>
  );
}
