import { useSignal } from '@preact/signals';
import { type ComponentChildren, Fragment } from 'preact';
import { type OptionalItems, present } from '#ui/present.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { flowAction } from '../forms/open-flow.ts';

export interface RecordPanel {
  id: string;
  label: string;
  /** The form behind the screen's main button while this panel is on show. */
  form?: { flow: string; label: string };
  content: ComponentChildren;
}

interface RecordTabsProps {
  title: string;
  panels: OptionalItems<RecordPanel>;
  /** Above the tabs. */
  children?: ComponentChildren;
}

/** A screen that holds several kinds of record, one at a time. Only the panel on show reads its data. */
export function RecordTabs({ title, panels: given, children }: RecordTabsProps) {
  const chosen = useSignal('');
  const panels = present(given);
  const panel = panels.find(({ id }) => id === chosen.value) ?? panels[0];
  return (
    <Screen title={title} mainAction={panel?.form && flowAction(panel.form.flow, panel.form.label)}>
      {children}
      {panel && panels.length > 1 && (
        <Tabs
          label={title}
          options={panels.map(({ id, label }) => ({ value: id, label }))}
          value={panel.id}
          onChange={(id) => (chosen.value = id)}
        />
      )}
      <Fragment key={panel?.id}>{panel?.content}</Fragment>
    </Screen>
  );
}
