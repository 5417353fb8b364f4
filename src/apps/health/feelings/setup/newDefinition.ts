/*
 * Supplies the starting values of a new item, which the new-item hook shows in the editor and
 * sends as the first save.
 */
import type { FeelingsSetup, NewDefinition, SetupKind } from '../records.ts';

/**
 * Not spread into a tag, which has no colour.
 */
const common = { colour: 0, archived: false };

/** How new ones start; a feeling or a level comes after the others. */
export const newDefinition = <Kind extends SetupKind>(
  setup: FeelingsSetup,
  kind: Kind,
): NewDefinition<Kind> => {
  // The mapped type ties each kind to its own shape, so `all[kind]` is a `NewDefinition<Kind>`
  // without a cast.
  const all: { [One in SetupKind]: NewDefinition<One> } = {
    levels: {
      ...common,
      name: 'New level',
      icon: 'icon:activity',
      low_word: 'Low',
      high_word: 'High',
      rhythm: 'through_day',
      high_is_good: true,
      reminder_time: null,
      order: setup.levels.length,
    },
    feelings: {
      ...common,
      name: 'New feeling',
      icon: 'icon:heart',
      pleasant: false,
      order: setup.feelings.length,
    },
    tags: { label: 'New tag', icon: 'icon:circle', archived: false },
  };
  return all[kind];
};
