/*
 * Draws the factory overview: key figures, shortcuts for a chosen role, and either the history or
 * the cards for materials, products and ratios. Two module signals hold the choices of the
 * pickers. View reads them to pick the lower half and the description, and shortcuts reads the
 * role to pick the forms. The figures and cards draw on shared resources, so each part can show
 * its own loading or failure.
 */
import { signal } from '@preact/signals';
import { AlarmClock, Banknote, CirclePause, ClipboardList, Package } from 'lucide-preact';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import { ownLines } from '#features/manufacturing-records/materials.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import { materialLines } from '#features/menu-catalogue/catalogue-data.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded, LoadFailure } from '#ui/feedback/loaded.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Grid, Stack, Toolbar } from '#ui/screen/layout.tsx';
import { ActionButton } from '#ui/screen/screen-actions.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { flowAction } from '../../forms/open-flow.ts';
import { isRestaurant, plantMode } from '../../frame/plant-mode.ts';
import { HistoryCard } from '../../history/history-feed.tsx';
import { orders, products, sales } from '../factory-data.ts';
import { materialColumns } from '../materials/material-columns.ts';
import { modeWords } from '../mode-words.ts';
import { nameColumn, priceColumn } from '../products/product-columns.ts';
import { smartRatios } from '../products/sale-lines.ts';
import { keyFigures } from './key-figures.ts';
import { responsibilities } from './responsibilities.ts';

/**
 * Applies to both cards; the rest is behind View all.
 */
const MOST_CARD_ROWS = 8;

/**
 * Both choices live outside the components, so they outlast leaving the page and coming back,
 * until the app is reloaded.
 */
const show = signal('overview');
/**
 * Has to be a value from responsibilities. Any other would leave the page without shortcuts and
 * description.
 */
const role = signal('plant_manager');

/**
 * Joined, so that the table waits for the sales and the materials together. The cost handed over
 * is one total for the plant's own material lines, which smartRatios relates to what was sold.
 */
const ratios = joined([sales, materialLines], () =>
  smartRatios(
    sales.data ?? [],
    sumBy(ownLines(materialLines.data ?? []), ({ shillings }) => shillings),
  ),
);

/**
 * The sheets are fetched at the first click on View all; later clicks get the module already
 * loaded.
 */
const sheets = () => import('./list-sheets.tsx');

function Figures() {
  const figures = keyFigures();
  // Reading the signal's value here makes the component draw again when the orders load or fail.
  const state = orders.state.value;
  // A restaurant sees the order cards only once it has an order. Other plants have them from the
  // start, with absent figures until the list is there.
  const hasOrders = !isRestaurant() || Boolean(orders.data?.length);
  return (
    <>
      <Stack class="vxmh-repeat">
        <KpiStrip>
          <KpiCard {...figures.sold} icon={Banknote} tone="success" />
          {hasOrders && <KpiCard id="metricActive" {...figures.active} icon={ClipboardList} />}
          {hasOrders && <KpiCard id="metricBlocked" {...figures.blocked} icon={CirclePause} tone="danger" />}
          {hasOrders && <KpiCard id="metricDue" {...figures.dueSoon} icon={AlarmClock} tone="warning" />}
          <KpiCard id="kpiTotalProducts" {...figures.products} icon={Package} tone="highlight" />
        </KpiStrip>
      </Stack>
      {state.status === 'failed' && <LoadFailure failure={state.failure} onRetry={() => orders.reload()} />}
    </>
  );
}

/** The chosen role's everyday forms that this member may open. */
function shortcuts() {
  // Before the plant mode is known there are no entries, and so no shortcuts.
  const entries = plantMode.value?.newForms.flatMap(({ items }) => items) ?? [];
  const { flows = [] } = responsibilities().find(({ value }) => value === role.value) ?? {};
  // The outer loop runs over the role's flows, so the buttons follow the role's order and not that
  // of the menu. A flow that this plant's menu lacks matches nothing and drops out.
  return flows
    .flatMap((wanted) => entries.filter(({ flow }) => flow === wanted))
    .flatMap(({ flow, label, icon }) => {
      // An action the member may not open is turned into an empty array, which flatMap removes, so
      // the caller can count on real actions.
      const action = flowAction(flow, label());
      return action ? { ...action, icon } : [];
    });
}

function ViewAll({ open }: { open: () => Promise<void> }) {
  return (
    <Button size="small" variant="ghost" onClick={open}>
      {WORDS.viewAll()}
    </Button>
  );
}

function NothingYet({ text, flow, label }: { text: string; flow: string; label: string }) {
  // When the member may not open the form, the text stands without a button.
  const action = flowAction(flow, label);
  return <EmptyState action={action && <ActionButton action={action} />}>{text}</EmptyState>;
}

function InputsAndOutputs() {
  const words = modeWords();
  // The two cards load separately, so a failure of one leaves the other usable.
  return (
    <Grid align="start">
      <Card
        id="cardInputList"
        title={words.materials}
        flush
        actions={<ViewAll open={async () => (await sheets()).openMaterialsSheet()} />}
      >
        <Loaded resource={materialLines}>
          {(lines) => (
            <Table
              cards
              rows={lines.slice(0, MOST_CARD_ROWS)}
              columns={materialColumns()}
              empty={<NothingYet text={words.noMaterials} flow="stock-receive" label={words.addMaterial} />}
            />
          )}
        </Loaded>
      </Card>
      <Card
        id="cardOutputList"
        title={words.catalogue}
        flush
        actions={<ViewAll open={async () => (await sheets()).openProductsSheet()} />}
      >
        <Loaded resource={products}>
          {(items) => (
            <Table
              rows={items.slice(0, MOST_CARD_ROWS)}
              columns={[nameColumn(), priceColumn()]}
              empty={<NothingYet text={words.noProducts} flow="menu-item" label={words.addProduct} />}
            />
          )}
        </Loaded>
      </Card>
    </Grid>
  );
}

function SmartRatios() {
  return (
    <Card
      id="ratiosWrap"
      title={lang('Smart Ratios', 'Uwiano wa Malighafi')}
      description={lang(
        'Auto-learned input per unit of output',
        'Malighafi kwa kila kinachozalishwa, kutokana na rekodi zako',
      )}
      flush
    >
      <Loaded resource={ratios}>
        {(rows) => (
          <Table<(typeof rows)[number]>
            cards
            rows={rows}
            empty={lang(
              'Record at least one sale and one material receipt to see smart ratios.',
              'Rekodi mauzo na upokeaji wa malighafi angalau mara moja ili kuona uwiano.',
            )}
            columns={[
              textColumn(modeWords().product, ({ name }) => name, { strong: true }),
              numberColumn(lang('Units sold', 'Zilizouzwa'), ({ qty }) => qty),
              numberColumn(lang('Materials cost', 'Gharama ya malighafi'), ({ cost }) => cost, { format: moneyText }),
              numberColumn(lang('Cost per unit', 'Gharama kwa kimoja'), ({ perUnit }) => perUnit, {
                // The amount is a cost for one piece, so the unit is added to tell it from the
                // total beside it.
                format: (cost) => `${moneyText(cost)} / ${lang('unit', 'kimoja')}`,
              }),
            ]}
          />
        )}
      </Loaded>
    </Card>
  );
}

/**
 * Puts the title into the label of an option, as in "Show: History", so a closed picker still
 * tells what it chooses. The values stay as they were.
 */
function titled(title: string, options: { value: string; label: string }[]) {
  return { label: title, options: options.map(({ value, label }) => ({ value, label: `${title}: ${label}` })) };
}

function Pickers() {
  // Only "history" is compared for in View; a further view added here would show the cards until
  // it gets a branch of its own.
  const views = [
    { value: 'overview', label: WORDS.overview() },
    { value: 'history', label: lang('History', 'Historia') },
  ];
  return (
    <>
      <FilterSelect
        id="showPicker"
        {...titled(lang('Show', 'Onyesha'), views)}
        value={show.value}
        onChange={(next) => (show.value = next)}
      />
      <FilterSelect
        id="rolePicker"
        {...titled(lang('Role', 'Jukumu'), responsibilities())}
        value={role.value}
        onChange={(next) => (role.value = next)}
      />
    </>
  );
}

export function View() {
  useFresh(orders);
  // Refreshing the joined resource covers the sales and materials behind it, so they need no call
  // of their own.
  useFresh(ratios, 30_000);
  const actions = shortcuts();
  // A phone's home screen takes the place of the heading, and of its button.
  const besidePickers = isPhoneLayout.value ? actions : actions.slice(1);
  // The first shortcut becomes the main action and is undefined when the role has none open to
  // this member. On a wide screen a plant manager with all five forms gets the sale as the main
  // action and the other four beside the pickers.
  return (
    <Screen
      title={WORDS.overview()}
      description={responsibilities().find(({ value }) => value === role.value)?.sub}
      mainAction={actions[0]}
    >
      <Figures />
      <Toolbar actions={<ActionButtons actions={besidePickers} inline={isPhoneLayout.value ? 1 : 3} />}>
        <Pickers />
      </Toolbar>
      {show.value === 'history' ? (
        <HistoryCard />
      ) : (
        <>
          <InputsAndOutputs />
          <SmartRatios />
        </>
      )}
    </Screen>
  );
}
