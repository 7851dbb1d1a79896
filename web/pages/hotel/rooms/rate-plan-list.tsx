/*
 * Lists the rate plans with the names of their room types, and offers adding, editing and deleting
 * to those who may write rate plans. A plan stores only a room type id, so namedPlans joins both
 * resources into the single source that the list reads. The forms are loaded when an action first
 * needs them.
 */
import type { RatePlan } from '#contract/hotel/rooms.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { may } from '../frame/access.ts';
import { tabLabel } from '../frame/sections.ts';
import { ratePlans, roomTypes } from '../hotel-data.ts';
import { HOTEL_WORDS } from '../terms.ts';

/**
 * The name is undefined when no room type has the plan's id, or while the room types are not there
 * yet.
 */
type NamedPlan = RatePlan & { roomTypeName: string | undefined };

const forms = () => import('./price-forms.tsx');
/**
 * Without a plan this opens the form for a new one. Nothing opens if `forDialog` resolves to
 * nothing.
 */
const edit = async (plan?: RatePlan) => void (await forDialog(forms()))?.openRatePlanForm(plan);

const namedPlans = joined(
  [ratePlans],
  (): NamedPlan[] => {
    // The map is built once per join, so each plan costs one lookup rather than a search. With no
    // room types loaded, `new Map(undefined)` is simply empty, and the plans are still listed,
    // without type names.
    const names = new Map(roomTypes.data?.map(({ roomTypeId, name }) => [roomTypeId, name]));
    return (ratePlans.data ?? []).map((plan) => ({ ...plan, roomTypeName: names.get(plan.roomTypeId) }));
  },
  [roomTypes],
);

export function View() {
  useFresh(namedPlans);
  // Governs the main action and both row actions. When it is false, each of them is `false` in
  // place of an action object.
  const mayEdit = may('rate-plans.write');
  return (
    <Screen
      id="tab-rate-plans"
      title={tabLabel('rate-plans')}
      mainAction={mayEdit && { label: lang('New rate plan', 'Mpango mpya wa bei'), run: () => edit() }}
    >
      <RecordList<NamedPlan>
        source={namedPlans}
        rowKey={(plan) => plan.ratePlanId}
        empty={lang('No rate plans yet', 'Bado hakuna mipango ya bei')}
        columns={[
          textColumn(WORDS.name(), (plan) => plan.name, { strong: true }),
          textColumn(HOTEL_WORDS.roomType(), (plan) => plan.roomTypeName),
          amountColumn(lang('Weekday rate', 'Bei ya siku za wiki'), (plan) => plan.weekdayRate),
          amountColumn(lang('Weekend rate', 'Bei ya wikendi'), (plan) => plan.weekendRate),
          textColumn(lang('Cancellation policy', 'Sera ya kughairi'), (plan) => plan.cancellationPolicy, {
            phone: 'wide',
          }),
        ]}
        rowActions={(plan) => [
          mayEdit && { label: WORDS.edit(), run: () => edit(plan) },
          mayEdit && { label: WORDS.delete(), danger: true, run: async () => (await forms()).deleteRatePlan(plan) },
        ]}
      />
    </Screen>
  );
}
