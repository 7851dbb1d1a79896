import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { Button } from '../actions/button.tsx';
import { type Action, Menu } from '../actions/menu.tsx';
import { Badge, type BadgeLook } from '../display/badge.tsx';
import { EmptyState } from '../feedback/empty-state.tsx';
import { dataOf, type Loadable, Loaded } from '../feedback/loaded.tsx';
import { type OptionalItems, present } from '../present.ts';
import { Stack } from '../screen/layout.tsx';
import { Tabs } from '../screen/tabs.tsx';
import { type DialogProps, Drawer } from './dialog.tsx';
import { FormScope, mayLeaveForms } from './unsaved-guard.ts';
import './record-drawer.css';

interface RecordTab {
  id: string;
  label: string;
  count?: number | undefined;
  /** Mounted only while its tab is shown, so a component in it reads its data on first use. */
  content: ComponentChildren;
}

export interface RecordLook {
  name: string;
  description?: ComponentChildren;
  badge?: BadgeLook | undefined;
  /** The first is the main button, unless it is a dangerous one; the rest stand in a menu. */
  actions?: OptionalItems<Action>;
  /** Above the tabs: a photo, a rating, key figures. */
  summary?: ComponentChildren;
  tabs: OptionalItems<RecordTab>;
}

interface RecordDrawerProps<Data> extends Pick<DialogProps, 'id' | 'size' | 'footer'> {
  /** The record's own resource, or its place in a list (`partOf`). Whatever is saved to it shows at once. */
  source: Loadable<Data | undefined>;
  /** What the record is, as "Employee": the title until it has loaded. */
  kind: string;
  /** Said when the source holds no such record. */
  missing?: string;
  /** Says what could not be loaded. */
  failed?: string;
  /** The tab to start on; with `onTab`, the tab on show. */
  tab?: string | undefined;
  onTab?: (id: string) => void;
  describe: (record: Data) => RecordLook;
}

function RecordActions({ badge, actions = [] }: Pick<RecordLook, 'badge' | 'actions'>) {
  const offered = present(actions);
  const main = offered[0]?.danger ? undefined : offered[0];
  return (
    <>
      {badge && <Badge tone={badge.tone}>{badge.label}</Badge>}
      {main && (
        <Button
          key={main.label}
          variant="primary"
          size="small"
          icon={main.icon}
          disabled={main.disabled}
          {...(main.blocked && { 'aria-disabled': true })}
          title={main.hint}
          onClick={() => main.run()}
        >
          {main.label}
        </Button>
      )}
      <Menu size="small" variant="secondary" actions={offered.slice(main ? 1 : 0)} />
    </>
  );
}

function RecordTabs({ look, chosen, onChoose }: { look: RecordLook; chosen?: string; onChoose: (id: string) => void }) {
  const [forms] = useState(() => new Set<() => boolean>());
  const tabs = present(look.tabs);
  const shown = tabs.find(({ id }) => id === chosen) ?? tabs[0];
  if (!shown) return null;
  if (tabs.length === 1) return <Stack key={shown.id}>{shown.content}</Stack>;
  return (
    <>
      <Tabs
        label={look.name}
        options={tabs.map(({ id, label, count }) => ({ value: id, label, count }))}
        value={shown.id}
        onChange={async (id) => (await mayLeaveForms(forms)) && onChoose(id)}
      />
      <div key={shown.id} role="tabpanel" aria-label={shown.label}>
        <FormScope.Provider value={forms}>
          <Stack>{shown.content}</Stack>
        </FormScope.Provider>
      </div>
    </>
  );
}

/** One record with its tabs and actions; the whole screen on phones. Show it with `openDialog`. */
export function RecordDrawer<Data>(props: RecordDrawerProps<Data>) {
  const { source, kind, tab, onTab } = props;
  const [ownTab, setOwnTab] = useState(tab);
  const record = dataOf(source);
  const look = record === undefined ? undefined : props.describe(record);

  return (
    <Drawer
      id={props.id}
      class="record-drawer"
      size={props.size ?? 'large'}
      title={look?.name ?? kind}
      description={look?.description}
      actions={(look?.badge || look?.actions) && <RecordActions badge={look.badge} actions={look.actions} />}
      footer={look && props.footer}
    >
      {look?.summary}
      {look ? (
        <RecordTabs look={look} chosen={onTab ? tab : ownTab} onChoose={onTab ?? setOwnTab} />
      ) : (
        <Loaded resource={source} failed={props.failed}>
          {() => <EmptyState>{props.missing}</EmptyState>}
        </Loaded>
      )}
    </Drawer>
  );
}
