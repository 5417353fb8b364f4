/*
 * Puts the administration sections on one page and keeps the choice of section in the address,
 * while the usage period is local state. The address gives `active`, which decides what a phone
 * mounts, which parts carry the class for wide screens only, and whether the navigation offers a
 * list or a way back. The chosen number of days flows down to the two usage sections, whose
 * queries include it in their keys.
 */
import { ChevronRight, RefreshCw } from 'lucide-react';
import { useState } from 'react';
import { Link, useSearchParams } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Select } from '#/ui/kit/Select.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { BackLink } from '#/ui/page/BackLink.tsx';
import header from '#/ui/page/PageHeader.module.css';
import { SectionAnchors } from '#/ui/page/SectionAnchors.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import styles from './AdminPage.module.css';
import { type AdminSectionId, adminSections } from './adminSections.ts';
import { useRefreshAdmin } from './client.ts';
import { ProvidersPanel } from './providers/ProvidersPanel.tsx';
import { SearchUsageSection } from './usage/SearchUsageSection.tsx';
import { StorageSection } from './usage/StorageSection.tsx';
import { TokenUsageSection } from './usage/TokenUsageSection.tsx';
import { AccountAccessSection } from './users/AccountAccessSection.tsx';

/**
 * In days. The initial value of `days` below must be one of these, or the select would have no
 * matching option.
 */
const periods = [7, 30, 90];

/**
 * The usage and the settings of this instance. A narrow screen shows only the section named in the
 * address; all of them are always rendered.
 */
export function AdminPage() {
  const [params] = useSearchParams();
  const [days, setDays] = useState(30);
  // Looked up in the list rather than taken from the address, so an unknown value such as
  // "?section=other" becomes undefined, just as if the parameter were absent.
  const active = adminSections.find(({ id }) => id === params.get('section'))?.id;
  // False for every id while no section is named, in which case the period select and the sections
  // all get the class for wide screens.
  const isActive = (...ids: AdminSectionId[]) => active !== undefined && ids.includes(active);
  // What has failed in a section that is not on view is said by the shell.
  const onPhone = useDeviceClass() === 'mobile';
  // On a phone this leaves the named section or nothing, so the other sections do not mount and
  // start no queries. Elsewhere all of them mount, and a narrow window is handled by the class
  // alone.
  const shown = adminSections.filter(({ id }) => !onPhone || isActive(id));

  return (
    <PageFrame>
      <AdminHeader />
      <SectionNavigation active={active} />
      <div
        className={classes(
          styles.period,
          !isActive('search-usage', 'token-usage') && styles.wideOnly,
        )}
      >
        <Select
          label="Usage period"
          value={String(days)}
          options={periods.map((count) => ({
            value: String(count),
            label: `Last ${count} days`,
          }))}
          onChange={(value) => setDays(Number(value))}
        />
      </div>
      {shown.map(({ id, label }) => (
        <section
          key={id}
          id={id}
          aria-label={label}
          className={classes(styles.section, !isActive(id) && styles.wideOnly)}
        >
          <Section id={id} days={days} />
        </section>
      ))}
    </PageFrame>
  );
}

/**
 * Needs one case for each id in `adminSections`, since there is no default: a new id without a
 * case would render an empty section. Only the usage sections depend on the period.
 */
function Section({ id, days }: { id: AdminSectionId; days: number }) {
  switch (id) {
    case 'search-usage':
      return <SearchUsageSection days={days} />;
    case 'token-usage':
      return <TokenUsageSection days={days} />;
    case 'providers':
      return <ProvidersPanel />;
    case 'storage':
      return <StorageSection />;
    case 'users':
      return <AccountAccessSection />;
  }
}

function AdminHeader() {
  // `refreshing` covers every query whose key starts with "admin-", so the button also turns busy
  // during the first load and during the usage queries' own refetch each minute, not just after a
  // press.
  const { refreshing, refresh } = useRefreshAdmin();
  return (
    <header className={classes(header.header, styles.header)}>
      <div className={header.titleBlock}>
        <h2 className={header.title}>Administration</h2>
        <p className={header.summary}>Usage, providers, storage and access for this instance.</p>
      </div>
      <Button variant="secondary" busy={refreshing} onClick={refresh}>
        <RefreshCw size={16} aria-hidden="true" />
        {refreshing ? 'Refreshing…' : 'Refresh'}
      </Button>
    </header>
  );
}

function SectionNavigation({ active }: { active: AdminSectionId | undefined }) {
  const [params] = useSearchParams();
  // Builds a link target that changes nothing but the section. From "?x=1&section=users", the id
  // "storage" gives "x=1&section=storage", and no id gives "x=1".
  const withSection = (id?: AdminSectionId) => {
    // A copy, because `set` and `delete` change the object in place and `params` belongs to the
    // router.
    const search = new URLSearchParams(params);
    if (id) search.set('section', id);
    else search.delete('section');
    return { search: search.toString() };
  };
  // Both forms of navigation are in the document at once and the classes tell them apart by width:
  // anchors for the page with all sections, and links that change the address for the page with
  // one.
  return (
    <>
      <div className={styles.wideOnly}>
        <SectionAnchors label="Administration sections" sections={adminSections} />
      </div>
      {active ? (
        <BackLink to={withSection()} className={classes(styles.back, styles.narrowOnly)}>
          Administration sections
        </BackLink>
      ) : (
        <nav aria-label="Administration sections" className={styles.narrowOnly}>
          <SectionCard flush>
            {adminSections.map(({ id, label }) => (
              <Link
                key={id}
                to={withSection(id)}
                className={classes(rows.sectionRow, rows.sectionRowLink)}
              >
                <span className={rows.sectionRowMain}>{label}</span>
                <ChevronRight size={16} aria-hidden="true" />
              </Link>
            ))}
          </SectionCard>
        </nav>
      )}
    </>
  );
}
