/*
 * Offers the search box and the filter menu, both of which keep their values in the address rather
 * than in state. A tick is read from the layout's parameters and written back through `change`,
 * which updates the address and so renders the menu again.
 */
import { ListFilter } from 'lucide-react';
import { useAddressText } from '#/ui/frame/useAddressText.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Menu, MenuItem, MenuRule } from '#/ui/kit/Menu.tsx';
import { MenuGroup, MenuTick } from '#/ui/kit/MenuTick.tsx';
import { SearchBox } from '#/ui/kit/SearchBox.tsx';
import { capitalised } from '#/ui/kit/texts.ts';
import { useIssuesLayout } from '../issuesContext.ts';
import { IssueTypeBadge, PriorityIcon } from '../marks.tsx';
import { issuePriorities } from '../records.ts';
import { listIn } from './filters.ts';
import styles from './planning.module.css';

export function IssueFilters({ placeholder }: { placeholder: string }) {
  const [search, setSearch] = useAddressText('search');
  return (
    <div className={styles.search}>
      <SearchBox size="sm" label={placeholder} value={search} onChange={setSearch} />
      <FilterMenu />
    </div>
  );
}

function FilterMenu() {
  const { issueTypes, params, change } = useIssuesLayout();
  // Builds the props of one tick in a filter whose values are joined by commas.
  const tick = (key: string, value: string) => ({
    checked: listIn(params, key).includes(value),
    onChange: (checked: boolean) => {
      // Read from the browser and not from `params`, which may lag behind. Two quick ticks would
      // otherwise start from the same list, and the second would undo the first.
      const present = listIn(new URLSearchParams(window.location.search), key);
      // Taking the value out first keeps it from being listed twice. With 3 and 5 present, ticking
      // 3 gives `5,3` and unticking it gives `5`.
      const others = present.filter((other) => other !== value);
      change(key, (checked ? [...others, value] : others).join(','));
    },
  });
  // The menu has no ticks for `status`, but a link can set it, so it lights the button too.
  const isOn = ['type', 'priority', 'status'].some((key) => listIn(params, key).length);
  return (
    <Menu
      trigger={
        <Button variant="ghost" size="sm" className={styles.filterButton} data-on={isOn}>
          <ListFilter size={16} aria-hidden="true" />
          Filters
        </Button>
      }
    >
      <MenuGroup heading="Issue types">
        {issueTypes.map((type) => (
          <MenuTick key={type.id} {...tick('type', String(type.id))}>
            <IssueTypeBadge type={type} />
          </MenuTick>
        ))}
      </MenuGroup>
      <MenuGroup heading="Priority">
        {issuePriorities.map((priority) => (
          <MenuTick key={priority} {...tick('priority', priority)}>
            <PriorityIcon priority={priority} />
            {capitalised(priority)}
          </MenuTick>
        ))}
      </MenuGroup>
      <MenuRule />
      <MenuItem onSelect={() => change('reset')}>Reset filters</MenuItem>
    </Menu>
  );
}
