/*
 * Shows the time categories as areas with their activities below them, and opens one editor for
 * adding or changing either. The rows and buttons only describe the wanted edit in `editing`; the
 * editor is mounted while that is set, and closing clears it. Areas and activities come from the
 * same index and pass through the same archived filter.
 */
import { Pencil, Plus } from 'lucide-react';
import { useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useTimeCategories } from '../client.ts';
import { newestOf, type TimeCategory } from '../records.ts';
import { CategoryMark } from '../TimeCategoryLabel.tsx';
import { TimeLoaded } from '../TimeLoaded.tsx';
import styles from '../time.module.css';
import settings from './settings.module.css';
import { type CategoryEditing, TimeCategoryEditor } from './TimeCategoryEditor.tsx';

export function TimeCategoriesSection() {
  const { read, index } = useTimeCategories();
  const [showArchived, setShowArchived] = useState(false);
  // One state serves three cases: editing a category, creating an area (no `parent`) and creating
  // an activity (with its area as `parent`). Setting it replaces the previous one, so two editors
  // cannot be open together.
  const [editing, setEditing] = useState<CategoryEditing>();
  // Counted before the archived filter. The editor derives the first colour of a new area from it,
  // so showing or hiding archived areas does not change that colour.
  const areaCount = index.areas.length;
  // Applied to areas first and then to the activities of each shown area. An activity that is not
  // archived is therefore still hidden when its area is archived and the box is unticked.
  const isShown = (category: TimeCategory) => showArchived || !category.archived;
  // An area that is archived or not saved yet gets no button for adding an activity: the new
  // activity would be sent with that area's id as its `parent_id`. For an open edit, the category
  // goes through `newestOf` with the current list on each render, instead of staying as it was
  // when the pencil was pressed.
  return (
    <SectionCard
      title="Categories"
      label="Categories"
      action={
        <Button variant="ghost" size="sm" onClick={() => setEditing({ kind: 'create', areaCount })}>
          <Plus size={16} />
          Add area
        </Button>
      }
    >
      <div className={styles.tight}>
        <Checkbox label="Show archived" checked={showArchived} onChange={setShowArchived} />
        <TimeLoaded read={read} what="categories" guess={600}>
          {() =>
            areaCount === 0 ? (
              <p className={styles.muted}>No categories yet. Add an area such as Work or Health.</p>
            ) : (
              <ul className={classes(styles.list, styles.ruled)} aria-label="Areas">
                {index.areas.filter(isShown).map((area) => (
                  <li key={area.id}>
                    <TimeCategoryRow category={area} onEdit={setEditing} />
                    <ul className={settings.activities} aria-label={`${area.name} activities`}>
                      {index.children
                        .get(area.id)
                        ?.filter(isShown)
                        .map((activity) => (
                          <li key={activity.id}>
                            <TimeCategoryRow category={activity} onEdit={setEditing} />
                          </li>
                        ))}
                      {!area.archived && !isUnsaved(area.id) && (
                        <li>
                          <Button
                            variant="link"
                            size="sm"
                            className={settings.add}
                            onClick={() => setEditing({ kind: 'create', parent: area, areaCount })}
                          >
                            Add an activity to {area.name}
                          </Button>
                        </li>
                      )}
                    </ul>
                  </li>
                ))}
              </ul>
            )
          }
        </TimeLoaded>
      </div>
      {editing && (
        <TimeCategoryEditor
          editing={
            editing.kind === 'edit'
              ? { ...editing, category: newestOf(read.data, editing.category) }
              : editing
          }
          onClose={() => setEditing(undefined)}
        />
      )}
    </SectionCard>
  );
}

/**
 * One row for both levels. It is inert while the category's id is still an unsaved one, so the
 * edit button can be neither pressed nor focused before there is a stored category to edit. The
 * button's label uses the path, which tells apart activities of the same name in different areas.
 */
function TimeCategoryRow({
  category,
  onEdit,
}: {
  category: TimeCategory;
  onEdit: (editing: CategoryEditing) => void;
}) {
  return (
    <div className={classes(styles.row, settings.category)} inert={isUnsaved(category.id)}>
      <CategoryMark category={category} />
      <span className={styles.text}>{category.name}</span>
      {category.archived && (
        <Badge variant="muted" size="sm">
          Archived
        </Badge>
      )}
      <IconButton
        label={`Edit ${category.path}`}
        onClick={() => onEdit({ kind: 'edit', category })}
      >
        <Pencil size={16} />
      </IconButton>
    </div>
  );
}
