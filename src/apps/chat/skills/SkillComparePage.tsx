/*
 * Sets the text of a skill in use against another of its versions. The choice lives in the
 * address, so a reload or a shared link shows the same pair. The list of versions supplies the
 * options, and a separate read fetches the chosen text. The comparison is keyed by the chosen id,
 * so folds opened for one version start closed for the next.
 */
import { useSearchParams } from 'react-router';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useSkill, useSkillVersion, useSkillVersions } from './client.ts';
import { DiffLegend, LineDiffView } from './LineDiffView.tsx';
import parts from './parts.module.css';
import { RemoveOverrideButton } from './RemoveOverrideButton.tsx';
import { formatDayMonth, ownerWords, sourceWords } from './records.ts';
import styles from './SkillComparePage.module.css';
import { SkillFrame, useSkillName } from './SkillFrame.tsx';

/** Compares the text that chat uses with any other version. */
export function SkillComparePage() {
  const name = useSkillName();
  const [params, setParams] = useSearchParams();
  const skillRead = useSkill(name);
  const versions = useSkillVersions(name);
  // The active version is left out, as it is the fixed side of the comparison. An empty list while
  // loading is told apart from a real one by checking versions.data below.
  const candidates = versions.data?.filter(({ is_active }) => !is_active) ?? [];
  // Uses || and not ??, so that an empty "with" in the address also falls back to the first
  // candidate. Until the versions are loaded, the id may be undefined.
  const chosenId = params.get('with') || candidates[0]?.id;
  const chosen = useSkillVersion(name, chosenId);
  const skill = skillRead.data;
  // The list usually answers before the text is there. The loaded version is the fallback for an
  // id in the address that is not among the candidates, such as that of the active version.
  const chosenOwner = (candidates.find(({ id }) => id === chosenId) ?? chosen.data)?.owner;
  // The chosen version joins only once there is an id, so that "Try again" does not request a
  // version without one.
  const reads = [skillRead, versions, ...(chosenId ? [chosen] : [])];

  return (
    <SkillFrame narrow>
      <PageHeader eyebrow={skill?.title} title="Compare versions" />
      {skill && candidates.length > 0 && (
        <div className={parts.row}>
          <div className={styles.pair}>
            <span>
              <strong>{sourceWords(skill.source)}</strong> compared with
            </span>
            <Select
              aria-label="Compare with"
              size="sm"
              value={chosenId}
              options={candidates.map((version) => ({
                value: version.id,
                label: `${ownerWords(version, skill)}, ${formatDayMonth(version.date)}`,
              }))}
              onChange={(id) => setParams({ with: id }, { replace: true })}
            />
          </div>
          <DiffLegend
            active={skill.source === 'ostrel' ? 'Only in this one' : 'Only in yours'}
            compared={chosenOwner === 'ostrel' ? "Only in Ostrel's" : 'Only in the compared text'}
          />
        </div>
      )}
      {reads.some((read) => read.isLoading) && <LoadingLine>Loading text…</LoadingLine>}
      {reads.some((read) => read.isError) && (
        <ReadFailure
          isFirst={reads.some((read) => read.isLoadingError)}
          action={{ label: 'Try again', run: () => reads.map((read) => read.refetch()) }}
        >
          Could not load these versions.
        </ReadFailure>
      )}
      {versions.data && !candidates.length && (
        <p className={parts.note}>There is only one version so far.</p>
      )}
      {skill && chosen.data && (
        <LineDiffView key={chosenId} active={skill.body} compared={chosen.data.body} />
      )}
      {skill?.source === 'override' && <RemoveOverrideButton name={name} />}
    </SkillFrame>
  );
}
