import { useParams } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useFeelingsSetup } from '../client.ts';
import { feelingsTrail, setupPath } from '../paths.ts';
import { definitionOf, type FeelingsSetup } from '../records.ts';
import { FeelingEditor, LevelEditor, TagEditor } from './editors.tsx';
import { SetupOverview } from './SetupOverview.tsx';

/** The overview, or the editor of the item in the path. */
export function FeelingsSetupPage() {
  const { kind, definition } = useParams();
  const read = useFeelingsSetup();
  const item = read.data && itemOf(read.data, kind, definition);
  const label = 'Feelings set-up';
  const trail = item ? [{ label, path: setupPath }, { label: item.name }] : [{ label }];
  return (
    <PageFrame narrow breadcrumbs={[...feelingsTrail(), ...trail]}>
      <Loaded read={read} loading="Loading set-up…" failed="Could not load set-up." canRetry>
        {(setup) =>
          kind === undefined ? (
            <SetupOverview setup={setup} />
          ) : (
            (item?.editor ?? <Notice tone="error">Could not find this item.</Notice>)
          )
        }
      </Loaded>
    </PageFrame>
  );
}

function itemOf(setup: FeelingsSetup, kind: string | undefined, uuid = '') {
  const given = { key: uuid, uuid, setup };
  const feeling = kind === 'feelings' && definitionOf(setup, kind, uuid);
  if (feeling) return { name: feeling.name, editor: <FeelingEditor {...given} /> };
  const level = kind === 'levels' && definitionOf(setup, kind, uuid);
  if (level) return { name: level.name, editor: <LevelEditor {...given} /> };
  const tag = kind === 'tags' && definitionOf(setup, kind, uuid);
  return tag ? { name: tag.label, editor: <TagEditor {...given} /> } : undefined;
}
