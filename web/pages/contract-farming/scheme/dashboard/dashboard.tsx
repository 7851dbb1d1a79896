/*
 * Draws the contract farming screen from the shared view signal: role and area pickers, a main
 * action, tabs and a body. A choice in a picker or tab goes through setRole or openArea, which
 * change the signal and load again, and the components redraw because they read the signal while
 * rendering. The body is the trace search for the trace view, and otherwise the figures, live list
 * and panels.
 */
import type { ActionType } from '#contract/farming/scheme.ts';
import { type Workspace, WORKSPACE_VIEWS } from '#contract/farming/workspace.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { kept } from '../../oversight/rights.ts';
import { openSchemeForm } from '../forms/open-form.ts';
import { serverWords } from '../server-words.ts';
import { FarmerCards } from './farmer-cards.tsx';
import { LiveList } from './live-list.tsx';
import { Panels } from './panels.tsx';
import { TraceView } from './trace-view.tsx';
import {
  loadWorkspace,
  openArea,
  primaryViews,
  secondaryViews,
  setRole,
  shownWorkspace,
  useFreshWorkspace,
  view,
  viewerRoles,
} from './workspace-view.ts';

/**
 * The two words stand in the order lang takes them, so opening can spread them straight into the
 * call.
 */
type Opener = [form: ActionType, english: string, swahili: string];

const NEW_FARMER: Opener = ['new-farmer', 'Farmer', 'Mkulima'];

/** By secondary view, else by primary view. */
const MAIN_ACTIONS: Partial<Record<string, Opener>> = {
  contracts: ['contract', 'Agreement', 'Mkataba'],
  'farms-plots': ['contract', 'Plot', 'Kitalu'],
  'input-distribution': ['inputs', 'Input', 'Pembejeo'],
  issues: ['visit', 'Issue', 'Tatizo'],
  'field-work': ['visit', 'Visit', 'Ziara'],
  harvest: ['intake', 'Harvest', 'Mavuno'],
  settlements: ['settlement', 'Payment', 'Malipo'],
};

/**
 * The result can be false in place of an action, so whatever receives it must accept both.
 * ['inputs', 'Input', 'Pembejeo'] becomes the label lang('Input', 'Pembejeo') and a run that opens
 * the 'inputs' form.
 */
const opening = ([form, ...words]: Opener): Action | false =>
  kept({ label: lang(...words), run: () => openSchemeForm(form) });

/**
 * Both selects take their value from the view signal and keep none of their own. Picking a role
 * therefore also moves the second select, since setRole goes back to the overview.
 */
function Pickers() {
  return (
    <>
      <FilterSelect
        id="roleSwitch"
        label={lang('Roles', 'Vyeo')}
        options={viewerRoles.options()}
        value={view.value.role}
        onChange={(role) => void setRole(role)}
      />
      <FilterSelect
        id="showPicker"
        label={lang('Show', 'Onesha')}
        options={primaryViews.options()}
        value={view.value.primary}
        onChange={(primary) => void openArea(primary)}
      />
    </>
  );
}

/**
 * Retry loads without the silent option, so another failure raises the toast as well as leaving
 * this notice up.
 */
function Unavailable() {
  return (
    <Notice
      tone="danger"
      title={lang('Unavailable', 'Haipatikani')}
      actions={
        <Button size="small" onClick={() => loadWorkspace()}>
          {WORDS.retry()}
        </Button>
      }
    >
      {lang(
        'The contract farming service is unavailable, so no live workspace data can be shown.',
        'Huduma ya kilimo cha mkataba haipatikani, hivyo taarifa za sasa haziwezi kuonyeshwa.',
      )}
    </Notice>
  );
}

/**
 * Keeps two labelled cards with blank values in the strip while there is no workspace to read, so
 * the layout holds during loading and after a failure.
 */
const AWAITED_FIGURES: Workspace['kpis'] = ['Active Farmers', 'Visits Due Today'].map((label) => ({
  label,
  value: '',
}));

function WorkspaceView() {
  // Called here and not in View, so the trace screen, which does not mount this component, does
  // not ask for a fresh workspace.
  useFreshWorkspace();
  const workspace = shownWorkspace();
  // shownWorkspace gives an object or one of two words. A word is swapped for an empty object, so
  // kpis takes the awaited figures and main and side stay undefined, which Panels reads as no
  // panels.
  const { kpis = AWAITED_FIGURES, main, side }: Partial<Workspace> = typeof workspace === 'object' ? workspace : {};
  return (
    <>
      <div id="kpiGrid" class="vxmh-repeat">
        <KpiStrip>
          {kpis.slice(0, 2).map(({ label, value, sub }) => (
            <KpiCard label={serverWords(label)} value={value} caption={serverWords(sub)} />
          ))}
        </KpiStrip>
      </div>
      {workspace === 'unavailable' && <Unavailable />}
      <LiveList />
      <Grid columns="main-side" align="start">
        <Stack id="mainColumn">
          {view.value.primary === 'overview' && <FarmerCards />}
          {workspace === 'loading' && <Skeleton />}
          <Panels panels={main} />
        </Stack>
        <Stack id="sideColumn">
          <Panels panels={side} />
        </Stack>
      </Grid>
    </>
  );
}

export function View() {
  const { primary, secondary } = view.value;
  const siblings = WORKSPACE_VIEWS[primary];
  // The farmers entry only changes the view, so it is a plain action; the others open forms and go
  // through opening, which may turn them into false.
  const shortcuts = [
    opening(['inputs', 'Issue inputs', 'Toa pembejeo']),
    { label: lang('Farmers', 'Wakulima'), run: () => openArea('farmers', 'farmers-directory') },
    opening(['settlement', 'Review a settlement', 'Kagua marejesho']),
    opening(['new-farmer', 'Add a farmer', 'Ongeza mkulima']),
  ];
  // The main action is looked up by secondary view first, then by primary. 'farmers' with
  // 'farmers-directory' has no entry under either key, so it ends at NEW_FARMER. Tabs are left out
  // when a primary view has a single secondary view.
  return (
    <Screen
      id="cf-tab-overview"
      title={lang('Contract Farming', 'Kilimo cha Mkataba')}
      controls={<Pickers />}
      mainAction={opening(MAIN_ACTIONS[secondary] ?? MAIN_ACTIONS[primary] ?? NEW_FARMER)}
      moreActions={[{ label: lang('Shortcuts', 'Njia za mkato'), actions: shortcuts }]}
    >
      {siblings.length > 1 && (
        <Tabs
          id="secondaryTabs"
          label={primaryViews.label(primary)}
          options={siblings.map((value) => ({ value, label: secondaryViews.label(value) }))}
          value={secondary}
          onChange={(chosen) => void openArea(primary, chosen)}
        />
      )}
      {primary === 'trace' ? <TraceView /> : <WorkspaceView />}
    </Screen>
  );
}
