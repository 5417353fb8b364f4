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
  const navigate = useNavigate();
  const changing = useChangeDefinition(kind, uuid);
  const archiving = useArchiveDefinition(kind, uuid);
  const leave = () => navigate(setupPath, { replace: true });
  const unsaved = useNewItem(kind, uuid, setup);
  const stored = definitionOf(setup, kind, uuid);
  // What was refused stays in its field, and is sent with the next change.
  const refused = changing.error && changing.variables.to;
  const item = stored && { ...stored, ...refused };
  return {
    item: (item ?? unsaved.item) as NewDefinition<Kind>,
    saving: item ? changing : unsaved.creating,
    archiving,
    change(to: Partial<DefinitionOf<Kind>>) {
      if (!stored) return unsaved.change(to);
      if (archiving.isPending) return;
      changing.mutate(editTo<object>(stored, { ...refused, ...to }));
      changing.reset();
    },
    /** Not before the server has it, and only once. */
    archive: item?.archived === false ? () => archiving.mutate(undefined, leave) : undefined,
  };
}
