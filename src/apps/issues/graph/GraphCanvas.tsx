/*
 * Draws issue trees as pressable cards joined by curves, inside a scroller with zoom buttons.
 * Positions come from `layoutIssueGraph` in unscaled px. The inner canvas is scaled as a whole,
 * while the box around it gets the multiplied size so that the scrollbars fit. Scrolling sets only
 * a coarse step count, from which the range of cards and curves to render is worked out. Zoom and
 * selection belong to the parent and change through its callbacks.
 */
import { ZoomIn, ZoomOut } from 'lucide-react';
import { memo, useMemo, useState } from 'react';
import { paletteColor } from '#/ui/icons/palette.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import look from '../issues.module.css';
import { useIssuesGround } from '../issuesContext.ts';
import { Identifier, IssueStatusIcon, Tag, TypeIcon } from '../marks.tsx';
import { type Issue, issueTypeOf } from '../records.ts';
import { issueStatusTitle } from '../statuses.ts';
import styles from './graph.module.css';
import { curveBetween, graphNodeHeight, graphNodeWidth, layoutIssueGraph } from './layout.ts';

interface GraphCanvasProps {
  issues: Issue[];
  zoom: number;
  selectedId: number | null;
  /**
   * Gets a value already held between 0.25 and 2 by the buttons. Going down from 1, the eighth
   * press would give 0.2 and stops at 0.25, so the next press up leads to 0.35.
   */
  onZoom: (zoom: number) => void;
  onPress: (issue: Issue) => void;
}

/** The rendered area is updated in scroll steps of this many px, and extends one step beyond the view. */
const scrollStep = 400;

export function GraphCanvas({ issues, zoom, selectedId, onZoom, onPress }: GraphCanvasProps) {
  // Depends on the identity of `issues`, so scrolling, zooming and selecting don't lay out the
  // trees again. A caller that passes a new array on each render would lose this.
  const { nodes, width, height } = useMemo(() => layoutIssueGraph(issues), [issues]);
  const [steps, setSteps] = useState(0);
  // Scroll offsets are in scaled px but nodes in unscaled ones, hence the division. With zoom 0.5,
  // scrollTop 900 and a window 800 high, `steps` is 2 and the range is 800 to 4000, around a view
  // of 1800 to 3400.
  const top = ((steps - 1) * scrollStep) / zoom;
  const bottom = ((steps + 1) * scrollStep + window.innerHeight) / zoom;
  // Takes the span between two heights, not just its ends, so a curve that passes through the view
  // is kept even when both of its cards are outside.
  const crossesView = (one: number, other = one) =>
    Math.max(one, other) >= top && Math.min(one, other) <= bottom;
  // Goes through all nodes rather than the rendered ones, since a parent far above may have a
  // child in view.
  const curves = nodes.flatMap((parent) =>
    parent.children
      .filter(({ y }) => crossesView(parent.y, y))
      .map((child) => curveBetween(parent, child)),
  );

  return (
    <div className={styles.frame}>
      <div className={styles.zoom}>
        <IconButton label="Zoom out" onClick={() => onZoom(Math.max(0.25, zoom - 0.1))}>
          <ZoomOut size={16} aria-hidden="true" />
        </IconButton>
        <Button
          variant="ghost"
          size="sm"
          className={look.bare}
          aria-label="Reset graph zoom"
          onClick={() => onZoom(1)}
        >
          {Math.round(zoom * 100)}%
        </Button>
        <IconButton label="Zoom in" onClick={() => onZoom(Math.min(2, zoom + 0.1))}>
          <ZoomIn size={16} aria-hidden="true" />
        </IconButton>
      </div>
      <div
        className={styles.scroller}
        onScroll={({ currentTarget }) => setSteps(Math.floor(currentTarget.scrollTop / scrollStep))}
      >
        <div className={styles.box} style={{ width: width * zoom, height: height * zoom }}>
          <div className={styles.canvas} style={{ width, height, scale: zoom }}>
            <svg className={styles.curves} width={width} height={height} aria-hidden="true">
              <path d={curves.join('')} />
            </svg>
            {nodes
              .filter(({ y }) => crossesView(y))
              .map(({ issue, x, y }) => (
                <button
                  key={issue.id}
                  type="button"
                  className={styles.node}
                  style={{ left: x, top: y, width: graphNodeWidth, height: graphNodeHeight }}
                  aria-pressed={issue.id === selectedId}
                  onClick={() => onPress(issue)}
                >
                  <NodeFace issue={issue} />
                </button>
              ))}
          </div>
        </div>
      </div>
    </div>
  );
}

/**
 * Memoized because each scroll step and selection renders the canvas again, while the issue
 * objects mostly stay the same. An issue whose type isn't found gets palette colour 0.
 */
const NodeFace = memo(function NodeFace({ issue }: { issue: Issue }) {
  const { statuses, issueTypes } = useIssuesGround();
  return (
    <span
      className={styles.face}
      style={{ borderColor: paletteColor(issueTypeOf(issue, issueTypes)?.ui.color ?? 0) }}
    >
      <span className={look.line}>
        <TypeIcon of={issue} />
        <Identifier of={issue} />
        <span className={look.fills} />
        {issue.staged && <Tag>board</Tag>}
        <IssueStatusIcon title={issueStatusTitle(issue, statuses)} />
      </span>
      <span className={styles.name} title={issue.name}>
        {issue.name}
      </span>
    </span>
  );
});
