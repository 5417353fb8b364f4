/*
 * Picks what to show from the path: no kind gives the overview, a known kind with a known or
 * unsaved id gives that item's editor, and the rest gets a notice. The same lookup feeds the
 * breadcrumbs and the choice of editor. Navigation state tells whether an item was just begun
 * here, which an unsaved id needs in order to be edited.
 */
import { useState } from 'react';
import { Navigate, useLocation, useParams } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { takeNewName } from '#/ui/kit/whenDrawn.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useFeelingsSetup } from '../client.ts';
import { feelingsTrail, setupPath } from '../paths.ts';
import { definitionOf, type FeelingsSetup, type SetupKind } from '../records.ts';
import { type EditorProps, FeelingEditor, LevelEditor, TagEditor } from './editors.tsx';
import { newDefinition } from './newDefinition.ts';
import { SetupOverview } from './SetupOverview.tsx';

const editors = { feelings: FeelingEditor, levels: LevelEditor, tags: TagEditor };
const isKind = (kind: string | undefined): kind is SetupKind =>
  kind !== undefined && kind in editors;

/** The overview, or the editor of the item in the path. */
export function FeelingsSetupPage() {
  const { kind, definition: uuid = '' } = useParams();
  const { state } = useLocation();
  const read = useFeelingsSetup();
  // Falsy while the set-up is loading, for an unknown kind and for an id that isn't listed. The
  // breadcrumbs then end at the set-up itself.
  const item = read.data && isKind(kind) && itemOf(read.data, kind, uuid);
  const label = 'Feelings set-up';
  // Tags carry a `label`, while feelings and levels carry a `name`.
  const trail = item
    ? [{ label, path: setupPath }, { label: 'label' in item ? item.label : item.name }]
    : [{ label }];
  return (
    <PageFrame narrow breadcrumbs={[...feelingsTrail(), ...trail]}>
      <Loaded read={read} loading="Loading set-up…" failed="Could not load set-up." canRetry>
        {(setup) =>
          kind === undefined ? (
            <SetupOverview setup={setup} />
          ) : item && isKind(kind) ? (
            <ItemEditor key={state?.begunAs ?? uuid} kind={kind} uuid={uuid} setup={setup} />
          ) : (
            <Notice tone="error">Could not find this item.</Notice>
          )
        }
      </Loaded>
    </PageFrame>
  );
}

/**
 * An unsaved id can't be found in the set-up, so a new definition stands in for it.
 */
const itemOf = (setup: FeelingsSetup, kind: SetupKind, uuid: string) =>
  isUnsaved(uuid) ? newDefinition(setup, kind) : definitionOf(setup, kind, uuid);

interface ItemEditorProps extends EditorProps {
  kind: SetupKind;
}

function ItemEditor({ kind, ...item }: ItemEditorProps) {
  const { state } = useLocation();
  // Kept from the first render, so later changes of the navigation state don't turn a new item
  // into an old one. A different `key` mounts the editor anew and reads it again.
  const [isNew] = useState(state?.begins === true);
  const Editor = editors[kind];
  // The page was loaded anew: the overview lists it.
  if (isUnsaved(item.uuid) && !isNew) return <Navigate replace to={setupPath} />;
  return (
    <div ref={isNew ? takeNewName : undefined} style={{ display: 'contents' }}>
      <Editor {...item} />
    </div>
  );
}
