/*
 * Lays out the building blocks of a page in one made-up screen, with fixed data and handlers that
 * mostly do nothing. Several blocks appear in more than one form, such as a failure with and
 * without a button. Two small components at the end supply what fixed data can't: one records what
 * a disclosure reports, the other throws while rendering, to bring up the error boundary around
 * it. The spec finds the parts by their labels and texts, so these can't be changed on this side
 * alone.
 */
import { Apple, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { CopyButton } from '#/ui/page/CopyButton.tsx';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { ErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { OutsideLink } from '#/ui/page/OutsideLink.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import grid from '#/ui/page/pageGrid.module.css';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { SummaryList } from '#/ui/page/SummaryList.tsx';
import rows from '#/ui/page/sectionList.module.css';

/**
 * Some values are here for their edge cases. The Steps panel gets the number 0, which must be
 * shown although it is falsy. The link with a file address must keep its text without becoming a
 * link. The broken component has a boundary of its own inside its panel, so its error replaces the
 * content of that panel and leaves its value and the rest of the page standing.
 */
export default function PagePieces() {
  return (
    <main className={grid.stack} style={{ padding: 16 }}>
      <PageHeader
        back={{ to: '/', label: 'Kitchen' }}
        eyebrow="Kitchen"
        title="Shopping list for the weekend"
        summary="12 things, about €48"
        actions={
          <>
            <Button variant="secondary">Share</Button>
            <Button>Start trip</Button>
          </>
        }
      />
      <Failure action={{ label: 'Try again', run: () => {} }}>Could not load prices.</Failure>
      <Failure>Could not load prices.</Failure>
      <div className={grid.pageGridMainSide}>
        <SectionCard title="To buy" titleId="to-buy" action={<Badge>3</Badge>} flush>
          <ul className={rows.sectionList}>
            {['Oat milk', 'Apples', 'Bread'].map((name) => (
              <li key={name} className={rows.sectionRow}>
                <Apple size={20} aria-hidden="true" />
                <span className={rows.sectionRowMain}>
                  <span className={rows.sectionRowTitle}>{name}</span>
                  <span className={rows.sectionRowMeta}>
                    <span>Market hall</span>
                    <span>2 kg</span>
                    <Badge size="sm">Low</Badge>
                    <span>bought weekly</span>
                  </span>
                </span>
                <span className={rows.sectionRowEnd}>
                  <span className={rows.sectionAmount}>€2.40</span>
                  <a href="/" className={rows.sectionAction}>
                    Change
                  </a>
                </span>
              </li>
            ))}
          </ul>
        </SectionCard>
        <div className={grid.stack}>
          <SectionCard
            title="Address"
            action={<CopyButton text="Quay Street 12" label="Copy address" showLabel />}
          >
            <span>Quay Street 12</span>
            <OutsideLink href="https://example.com/map">Map</OutsideLink>
            <OutsideLink href="file:///etc/hosts">Not a link</OutsideLink>
          </SectionCard>
          <SectionCard label="Nothing yet">
            <EmptyState
              icon={Trash2}
              title="No trips yet"
              action={<Button size="sm">Plan one</Button>}
            >
              A trip gathers what you bought in one shop.
            </EmptyState>
          </SectionCard>
        </div>
      </div>
      <div style={{ display: 'flex', flexWrap: 'wrap', gap: 16 }}>
        <Panel name="Heart rate" href="/heart" value="62" icon={<Apple size={14} />}>
          <SummaryList
            items={[
              { label: 'Lowest', value: '48' },
              { label: 'Highest', value: '141' },
            ]}
          />
        </Panel>
        <Panel name="Steps" value={0}>
          <ErrorBoundary>
            <Broken />
          </ErrorBoundary>
        </Panel>
        <Notes />
      </div>
    </main>
  );
}

/**
 * Writes each report of the disclosure into its own summary, where a test can read the whole
 * sequence: opened, closed and opened again gives "Notes true, false, true".
 */
function Notes() {
  // Appending to the earlier list, rather than keeping just the last state, makes a report that
  // comes twice visible.
  const [told, setTold] = useState<boolean[]>([]);
  return (
    <Disclosure
      summary={`Notes ${told.join(', ')}`}
      onOpenChange={(open) => setTold((before) => [...before, open])}
    >
      Ring twice.
    </Disclosure>
  );
}

/**
 * It never returns, and TypeScript accepts never wherever something to render is expected, so it
 * can be used as a component.
 */
function Broken(): never {
  throw new Error('A record nobody expected');
}
