import { createContext, memo, type ReactNode, Suspense, useContext, useMemo } from 'react';
import type { WidgetDefinition } from '#/ui/app/app.ts';
import { WidgetCard, WidgetErrorBoundary } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetContext, widgetRowUnit } from '#/ui/widgets/widgetContext.ts';
import type { PlacedWidget } from './dashboards.ts';
import { gridGap } from './grid/gridRules.ts';
import { useWidgetRegistry } from './widgetRegistry.ts';

interface PlacedWidgetViewProps {
  placed: PlacedWidget;
  /** On a phone, a widget is as high as its content. */
  phone: boolean;
}

/** Renders a widget; nothing if its app is missing. */
export const PlacedWidgetView = memo(function PlacedWidgetView({
  placed,
  phone,
}: PlacedWidgetViewProps) {
  const { find, appOf } = useWidgetRegistry();
  const name = usePlacedWidgetName()(placed);
  const definition = find(placed.widget);
  const app = definition && appOf(definition);
  const { option, actions = true } = placed;
  const extraRows = definition && !phone ? extraWidgetRows(definition, placed.h) : 0;
  const usualHeight =
    definition && (definition.usualHeight ?? definition.h * widgetRowUnit - gridGap);
  const placement = useMemo(
    () => ({ name, option, actions, usualHeight, extraRows }),
    [name, option, actions, usualHeight, extraRows],
  );
  if (!app) return null;
  return (
    <WidgetContext value={placement}>
      <WidgetErrorBoundary app={app}>
        <Suspense fallback={<WidgetCard app={app} loading />}>
          <definition.Content app={app} />
        </Suspense>
      </WidgetErrorBoundary>
    </WidgetContext>
  );
});

/** The number of widget rows that the user has added to the widget's standard height. */
function extraWidgetRows({ h, height }: WidgetDefinition, placedRows = h): number {
  return height ? Math.max(0, placedRows - h) : 0;
}

type OptionNames = Readonly<Record<string, readonly { id: string; name: string }[]>>;

const OptionNamesContext = createContext<OptionNames>({});

/** Provides the names of the placed per-option widgets, such as "Chats in Garden". */
export function WidgetOptionNamesProvider({ children }: { children: ReactNode }) {
  const { definitions } = useWidgetRegistry();
  const names: Record<string, readonly { id: string; name: string }[]> = {};
  for (const { id, perOption } of definitions) {
    // biome-ignore lint/correctness/useHookAtTopLevel: the registry never changes, nor do its hooks.
    if (perOption) names[id] = perOption.useNames();
  }
  const text = JSON.stringify(names);
  const value = useMemo<OptionNames>(() => JSON.parse(text), [text]);
  return <OptionNamesContext value={value}>{children}</OptionNamesContext>;
}

/** Returns a function that gives the display name of a placed widget. */
export function usePlacedWidgetName(): (placed: PlacedWidget) => string {
  const { find } = useWidgetRegistry();
  const names = useContext(OptionNamesContext);
  return ({ widget, option }) =>
    names[widget]?.find((entry) => entry.id === option)?.name ?? find(widget)?.name ?? 'Widget';
}
