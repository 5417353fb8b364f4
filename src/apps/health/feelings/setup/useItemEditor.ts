import { useNavigate } from 'react-router';
import { editTo } from '#/api/merging.ts';
import { useArchiveDefinition, useSetupChanges } from '../client.ts';
import { setupPath } from '../paths.ts';
import { type DefinitionOf, definitionOf, type FeelingsSetup, type SetupKind } from '../records.ts';

/** Edits a feeling, level or tag. Each change is shown at once, and only changed fields are sent. */
export function useItemEditor<Kind extends SetupKind>(
  kind: Kind,
  uuid: string,
  setup: FeelingsSetup,
) {
  type Item = DefinitionOf<Kind>;
  const navigate = useNavigate();
  const changes = useSetupChanges(setup);
  const archiving = useArchiveDefinition(kind, uuid);
  const item = definitionOf(changes.shown, kind, uuid);
  if (!item) throw new Error('Only an item of the set-up can be edited.');
  return {
    item,
    saving: [archiving, ...changes.failures],
    archiving,
    change(to: Partial<Item>) {
      if (!archiving.isPending) changes.mutate({ kind, uuid, ...editTo<Item>(item, to) });
    },
    archive: () => archiving.mutate(undefined, () => navigate(setupPath, { replace: true })),
  };
}
