import { useNavigate } from 'react-router';
import { keptStep } from '#/api/quickChanges.ts';
import { changeDefinition, useArchiveDefinition, useSetupChanges } from '../client.ts';
import { setupPath } from '../paths.ts';
import {
  type DefinitionOf,
  definitionOf,
  type FeelingsSetup,
  type SetupKind,
  withDefinition,
} from '../records.ts';

/** Edits a feeling, level or tag. Each change is shown at once, and only changed fields are sent. */
export function useItemEditor<Kind extends SetupKind>(
  kind: Kind,
  uuid: string,
  setup: FeelingsSetup,
) {
  type Item = DefinitionOf<Kind>;
  const navigate = useNavigate();
  const changes = useSetupChanges(setup);
  const archiving = useArchiveDefinition();
  const item = definitionOf(changes.shown, kind, uuid);
  if (!item) throw new Error('Only an item of the set-up can be edited.');
  return {
    item,
    write: [archiving, changes],
    isArchiving: archiving.isPending,
    change(to: Partial<Item>) {
      if (archiving.isPending) return;
      const from = Object.fromEntries(
        Object.keys(to).map((field) => [field, item[field as keyof Item]]),
      );
      changes.change(
        keptStep(changeDefinition, { kind, uuid, from, to }, (shown) =>
          withDefinition(shown, kind, { ...to, uuid }),
        ),
      );
    },
    archive: () =>
      archiving.mutate({ kind, uuid }, { onSuccess: () => navigate(setupPath, { replace: true }) }),
  };
}
