/*
 * Lists the plan's activities in foldable groups by category, under a toolbar of filters, and
 * opens the activity drawer to edit or add. The filter and the folded groups are signals of the
 * module, so they outlast the component, and showCategory can set the filter from another place.
 * Checklist chooses the groups and their activities, and passes tests one activity against the
 * filters other than the category. The plan itself is only read here; changes are left to the
 * drawer, whose code is loaded on demand.
 */
import { signal } from '@preact/signals';
import { ChevronDown, ChevronRight } from 'lucide-preact';
import { sumBy } from '#contract/money.ts';
import type { Activity, Plan } from '#contract/solvane/plan.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Stack, Toolbar } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { selectedEventId } from '../event-data.ts';
import { activityStatuses, agreedCostOf, categoriesOf, categoryOf, hasContact, isFinished } from './plan-rules.ts';
import './checklist.css';

/**
 * An empty string or false means that the filter is off. The object is shared as the starting
 * value, so it must be replaced and not changed in place.
 */
const NO_FILTER = { text: '', category: '', status: '', bundle: '', onlyAssigned: false };

const filter = signal(NO_FILTER);
/**
 * Keyed by the category's value. A category without an entry counts as open, so new ones start
 * unfolded.
 */
const collapsed = signal<Record<string, boolean>>({});

// A bundle id belongs to one event's plan, and if it were kept, it would hide everything in the
// next event. The subscription also runs once at load, when the filter is still empty.
selectedEventId.subscribe(() => (filter.value = NO_FILTER));

/**
 * Puts a new object into the signal, since a change inside the old one would not cause a new
 * render.
 */
const narrow = (changes: Partial<typeof NO_FILTER>) => (filter.value = { ...filter.value, ...changes });
const drawer = () => import('./activity-drawer.tsx');

/**
 * Drops the other filters too, so that an earlier search does not hide part of the category.
 */
export const showCategory = (category: string) => (filter.value = { ...NO_FILTER, category });

/**
 * The category is left out because Checklist sorts by it already. An empty text is part of every
 * string, so it lets all activities through, and case makes no difference.
 */
function passes(activity: Activity): boolean {
  const { text, status, bundle, onlyAssigned } = filter.value;
  return (
    dotted(activity.title, activity.contactName, activity.contactPhone, activity.notes)
      .toLowerCase()
      .includes(text.trim().toLowerCase()) &&
    (!status || activity.status === status) &&
    (!bundle || activity.bundleId === bundle) &&
    (!onlyAssigned || hasContact(activity))
  );
}

function ActivityRow({ activity, plan }: { activity: Activity; plan: Plan }) {
  // An amount of 0 or none is passed to dotted as false, so no "Agreed" or "Paid" with a zero is
  // written.
  const { contactName, contactPhone, agreedCostTzs, spentTzs } = activity;
  // Stays undefined when the activity has no bundle or the plan no longer has it; the row then
  // names none.
  const bundle = plan.bundles.find(({ id }) => id === activity.bundleId);
  const { label, tone } = activityStatuses.look(activity.status);
  return (
    <Item
      title={activity.title}
      detail={dotted(
        hasContact(activity)
          ? dotted(`${lang('Contact', 'Anayefanya')}: ${contactName}`, contactPhone)
          : lang('No contact assigned', 'Bado hajawekwa mtu'),
        Boolean(agreedCostTzs) && `${lang('Agreed', 'Makubaliano')} ${formatMoney(agreedCostTzs)}`,
        Boolean(spentTzs) && `${lang('Paid', 'Imelipwa')} ${formatMoney(spentTzs)}`,
        bundle && `${lang('Bundle', 'Kifurushi')}: ${bundle.title}`,
      )}
      trailing={<Badge tone={tone}>{label}</Badge>}
      onClick={async () => (await forDialog(drawer()))?.showActivity({ activity })}
    />
  );
}

function Group({
  value: category,
  label,
  activities,
  plan,
}: {
  value: string;
  label: string;
  activities: Activity[];
  plan: Plan;
}) {
  // The toggle stores the present isOpen as the new collapsed value: an open group stores true and
  // folds, a folded one stores false and opens.
  const isOpen = !collapsed.value[category];
  const Chevron = isOpen ? ChevronDown : ChevronRight;
  // Summed over the activities that passed the filter, like the two counts beside it, so the
  // heading changes with the search. A sum of 0 is not shown.
  const cost = sumBy(activities, agreedCostOf);
  return (
    <section class="card card-flush checklist-group" aria-label={label}>
      <header>
        <button
          type="button"
          class="checklist-toggle"
          aria-expanded={isOpen}
          onClick={() => (collapsed.value = { ...collapsed.value, [category]: isOpen })}
        >
          <Chevron size={16} aria-hidden="true" />
          <strong>{label}</strong>
          <span class="muted">
            {dotted(
              String(activities.length),
              `${activities.filter(isFinished).length} ${lang('done', 'tayari')}`,
              cost > 0 && formatMoney(cost),
            )}
          </span>
        </button>
        <Button
          variant="ghost"
          size="small"
          onClick={async () => (await forDialog(drawer()))?.showActivity({ category })}
        >
          {lang('+ Add', '+ Ongeza')}
        </Button>
      </header>
      {isOpen && activities.length === 0 && <p class="muted">{lang('No activities', 'Hakuna shughuli')}</p>}
      {isOpen && (
        <ItemList>
          {activities.map((activity) => (
            <ActivityRow key={activity.id} activity={activity} plan={plan} />
          ))}
        </ItemList>
      )}
    </section>
  );
}

export function Checklist({ plan }: { plan: Plan }) {
  // Reading the signal while rendering makes the component render again whenever a filter changes.
  const { text, category, status, bundle, onlyAssigned } = filter.value;
  const categories = categoriesOf(plan);
  // The category is not tested here on purpose: choosing one without activities still shows its
  // group, with the button to add the first. With a text, status, bundle or contact filter, groups
  // without a match disappear.
  const showsEmpty = !text.trim() && !status && !bundle && !onlyAssigned;
  // The groups keep the order of categoriesOf. Activities are placed by categoryOf and not by
  // their raw field, so its results have to match the values of these categories.
  const groups = categories
    .filter(({ value }) => !category || value === category)
    .map((group) => ({
      ...group,
      activities: plan.items.filter((activity) => categoryOf(activity) === group.value && passes(activity)),
    }))
    .filter(({ activities }) => showsEmpty || activities.length > 0);
  // The bundle filter is also shown when the plan has no bundles but one is still chosen, or that
  // choice could not be cleared.
  const bundles = plan.bundles.map(({ id, title }) => ({ value: id, label: title }));
  return (
    <Stack gap="small">
      <Toolbar>
        <SearchBox value={text} onInput={(typed) => narrow({ text: typed })} />
        <FilterSelect
          label={WORDS.category()}
          options={[{ value: '', label: lang('All categories', 'Aina zote') }, ...categories]}
          value={category}
          onChange={(chosen) => narrow({ category: chosen })}
        />
        <FilterSelect
          label={WORDS.status()}
          options={[{ value: '', label: lang('All statuses', 'Hali zote') }, ...activityStatuses.options()]}
          value={status}
          onChange={(chosen) => narrow({ status: chosen })}
        />
        {(bundles.length > 0 || bundle) && (
          <FilterSelect
            label={lang('Bundle', 'Kifurushi')}
            options={[{ value: '', label: lang('All bundles', 'Vifurushi vyote') }, ...bundles]}
            value={bundle}
            onChange={(chosen) => narrow({ bundle: chosen })}
          />
        )}
        <CheckboxField
          label={lang('With a contact', 'Zenye mtu')}
          value={onlyAssigned}
          onChange={(ticked) => narrow({ onlyAssigned: ticked })}
        />
      </Toolbar>
      {groups.map((group) => (
        <Group key={group.value} {...group} plan={plan} />
      ))}
      {groups.length === 0 && <EmptyState>{lang('No activities', 'Hakuna shughuli')}</EmptyState>}
    </Stack>
  );
}
