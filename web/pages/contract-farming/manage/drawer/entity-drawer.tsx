/*
 * Shows a farm, plot, sub-plot, activity or plant in one drawer and lets the user move to related
 * records without leaving it. EntityDrawer keeps a stack of views: the last one is on screen, a
 * jump adds one and Back removes it. For that view lookOf picks the builder that fits its kind,
 * and the result then gets print and history actions and a path of the places above it. When
 * lookOf finds nothing, the drawer closes.
 */
import { ArrowLeft, Clock, Printer } from 'lucide-preact';
import { Fragment } from 'preact';
import { useEffect, useState } from 'preact/hooks';
import type { Entity } from '#contract/farming/manage/activity-flow.ts';
import { type FarmIndex, type Place, placeOf } from '#contract/farming/manage/farm-index.ts';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { present } from '#ui/present.ts';
import { Row } from '#ui/screen/layout.tsx';
import { printEntity } from '../../dashboards/open-dashboard.ts';
import { farmIndex, farmView } from '../../store/farm-view.ts';
import { placeWithId } from '../places/place-field.tsx';
import { FARM_WORDS } from '../terms.ts';
import { activityLook } from './activity-look.tsx';
import type { Jump } from './entity-lists.tsx';
import { farmLook, landLook } from './place-look.tsx';
import { plantLook } from './plant-look.tsx';

/**
 * The tab is stored with each view in the stack, so Back returns to the tab that was open on the
 * earlier record.
 */
interface DrawerView extends Entity {
  tab?: string | undefined;
}

/** Nothing for a record that is in the trash or gone. */
function lookOf(index: FarmIndex, { kind, id }: Entity, jump: Jump): RecordLook | undefined {
  // Each lookup gives false for another kind and undefined for an unknown id, so at most one of
  // the four holds a record.
  const farm = kind === 'farm' && index.farms.get(id);
  const land = (kind === 'plot' && index.plots.get(id)) || (kind === 'subplot' && index.subPlots.get(id));
  const activity = kind === 'activity' && index.activities.get(id);
  const plant = kind === 'plant' && index.plants.get(id);
  if (farm && !farm.deleted) return farmLook(index, farm, jump);
  if (land && !land.deleted) return landLook(index, land, jump);
  if (activity && !activity.deleted) return activityLook(index, activity, jump);
  // A plot keeps growing a plant that was moved to the trash.
  return plant ? plantLook(index, plant, jump) : undefined;
}

/**
 * Gives the places above a record, outermost first. The record itself is left out by its id:
 * sub-plot S in plot P of farm F gives F, P. An activity on S gives F, P, S, since its own id
 * matches none of them.
 */
function parentsOf(index: FarmIndex, { kind, id }: Entity): (Entity & { name: string })[] {
  const activity = kind === 'activity' && index.activities.get(id);
  const { farm, plot, subPlot }: Place = activity ? placeOf(index, activity) : placeWithId(id);
  const places = [
    ['farm', farm],
    ['plot', plot],
    ['subplot', subPlot],
  ] as const;
  // An empty array from flatMap drops a level that is missing or is the record itself.
  return places.flatMap(([placeKind, place]) =>
    place && place.id !== id ? { kind: placeKind, id: place.id, name: place.name } : [],
  );
}

function Path({ view, jump, onBack }: { view: Entity; jump: Jump; onBack: (() => void) | false }) {
  return (
    <Row gap="tight">
      {onBack && <IconButton icon={ArrowLeft} size="small" label={WORDS.back()} onClick={onBack} />}
      {parentsOf(farmIndex(), view).map((parent) => (
        <Fragment key={parent.id}>
          <Button variant="link" size="small" onClick={() => jump(parent)}>
            {parent.name}
          </Button>
          ›
        </Fragment>
      ))}
      <span>{FARM_WORDS[view.kind]()}</span>
    </Row>
  );
}

/** Printing and the history stand before Delete, which stays last. */
function withRecordActions({ kind, id }: Entity, look: RecordLook): RecordLook['actions'] {
  // Empty entries must go first, because danger is read from each action below.
  const own = present(look.actions ?? []);
  // The audit drawer's code is loaded on the first click. If forDialog yields nothing, the
  // optional call opens nothing.
  const showHistory = async () =>
    (await forDialog(import('../../oversight/audit-drawer.tsx')))?.openAuditDrawer(kind, id);
  return [
    ...own.filter(({ danger }) => !danger),
    { label: WORDS.print(), icon: Printer, run: () => printEntity(kind, id) },
    kind === 'activity' && { label: lang('History', 'Historia'), icon: Clock, run: showHistory },
    ...own.filter(({ danger }) => danger),
  ];
}

function EntityDrawer({ first, close }: { first: DrawerView; close: () => void }) {
  const [views, setViews] = useState([first]);
  const view = views.at(-1) ?? first;
  const earlier = views.slice(0, -1);
  // Copies only kind and id, so the new view starts without a chosen tab and the name that a path
  // link carries does not get into the state.
  const jump: Jump = ({ kind, id }) => setViews([...views, { kind, id }]);
  const look = lookOf(farmIndex(), view, jump);

  // Closing waits for an effect because it must not happen during render. A place or activity
  // moved to the trash from this drawer ends up here, and the whole drawer closes even if earlier
  // views remain in the stack.
  useEffect(() => {
    if (!look) close();
  }, [look]);

  // Choosing a tab replaces the last view and does not add one, so Back goes from record to record
  // and not through tabs.
  return (
    <RecordDrawer
      id="fmEntityDrawer"
      kind={FARM_WORDS[view.kind]()}
      source={partOf(farmView, () => look)}
      tab={view.tab}
      onTab={(tab) => setViews([...earlier, { ...view, tab }])}
      describe={(shown) => ({
        ...shown,
        actions: withRecordActions(view, shown),
        description: <Path view={view} jump={jump} onBack={earlier.length > 0 && (() => setViews(earlier))} />,
      })}
    />
  );
}

/** A farm, plot, sub-plot, activity or plant, with the way to those around it and back. */
export function openEntityDrawer(first: DrawerView): void {
  void openDialog((close) => <EntityDrawer first={first} close={close} />);
}
