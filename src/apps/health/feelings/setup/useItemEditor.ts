import { useNavigate } from 'react-router';
import { editTo } from '#/api/merging.ts';
import { useArchiveDefinition, useChangeDefinition } from '../client.ts';
import { setupPath } from '../paths.ts';
import {
  type DefinitionOf,
  definitionOf,
  type FeelingsSetup,
  type NewDefinition,
  type SetupKind,
} from '../records.ts';
import { useNewItem } from './useNewItem.ts';

/** Edits a feeling, level or tag. Each change is shown at once, and only changed fields are sent. */
export function useItemEditor<Kind extends SetupKind>(
  kind: Kind,
  uuid: string,
  setup: FeelingsSetup,
) {
  type Item = DefinitionOf<Kind>;
  const navigate = useNavigate();
  const changing = useChangeDefinition(kind, uuid);
  const archiving = useArchiveDefinition(kind, uuid);
  const leave = () => navigate(setupPath, { replace: true });
  const unsaved = useNewItem(kind, uuid, setup);
  const stored = definitionOf(setup, kind, uuid);
  // What was refused stays in its field.
  const item = stored && { ...stored, ...(changing.error && changing.variables.to) };
  return {
    item: (item ?? unsaved.item) as NewDefinition<Kind>,
    saving: item ? changing : unsaved.creating,
    archiving,
    change(to: Partial<Item>) {
      if (!item) unsaved.change(to);
      else if (!archiving.isPending) changing.mutate(editTo<Item>(item, to));
    },
    /** Not before the server has it, and only once. */
    archive: item?.archived === false ? () => archiving.mutate(undefined, leave) : undefined,
  };
}
