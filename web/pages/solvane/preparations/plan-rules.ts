/*
 * Holds the rules that turn a stored plan into figures, categories and statuses for the screens.
 * Stored data enters through `planOf`, which fills in missing lists and reads older fields, so the
 * functions that take a `Plan` can count on its lists being there. Costs and progress are then
 * worked out from the plan at each call and are not stored in it. `bookedByTimetable` works the
 * other way and gives back a changed activity for the caller to save.
 */
import { sumBy } from '#contract/money.ts';
import { clamp, wholePercentOf } from '#contract/numbers.ts';
import { isLive } from '#contract/solvane/meeting.ts';
import type { Activity, CardBatch, Plan, Timetable } from '#contract/solvane/plan.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { OTHER_CATEGORY, PRESET, TIMETABLE_CATEGORY } from './preset.ts';

/**
 * Built-in categories are ordered by their place in `PRESET`, from 0, so an organiser's category
 * without a `sortOrder` comes after them, and categories known only from an activity come later
 * still, at 200.
 */
export const CUSTOM_CATEGORIES_FROM = 100;
const UNKNOWN_CATEGORY_ORDER = 200;

export const activityStatuses = vocabulary({
  todo: ['To do', 'Bado', 'neutral'],
  in_progress: ['In progress', 'Inaendelea', 'warning'],
  booked: ['Booked', 'Imehifadhiwa', 'success'],
  done: ['Done', 'Imekamilika', 'success'],
  cancelled: ['Cancelled', 'Imefutwa', 'neutral'],
});

export const cardStatuses = vocabulary({
  planned: ['Planned', 'Imepangwa'],
  printing: ['Printing', 'Inachapishwa'],
  ready: ['Ready', 'Tayari'],
  distributing: ['Distributing', 'Inasambazwa'],
  done: ['Done', 'Imekamilika'],
});

export const cardTypes = vocabulary<string>({
  mchango: ['Contribution cards', 'Kadi za mchango'],
  mwaliko: ['Invitation cards', 'Kadi za mwaliko'],
  send_off: ['Send-off cards', 'Kadi za send-off'],
  shukrani: ['Thank-you cards', 'Kadi za shukrani'],
});

export const categoryOf = (activity: Activity) => activity.category || OTHER_CATEGORY;
export const agreedCostOf = (record: { agreedCostTzs?: number }) => record.agreedCostTzs ?? 0;
export const hasContact = (activity: Activity) => Boolean(activity.contactName?.trim());
/**
 * A booked activity counts as finished for the progress, though it is not marked done.
 */
export const isFinished = ({ status }: Activity) => status === 'done' || status === 'booked';

const handlingCostOf = (batch: CardBatch) => (batch.printCostTzs ?? 0) + (batch.distributeCostTzs ?? 0);
/**
 * An agreed cost replaces the printing and handing-out costs and is not added to them. With none
 * agreed, or 0, printing at 30,000 and handing out at 5,000 make 35,000.
 */
export const batchCostOf = (batch: CardBatch) => agreedCostOf(batch) || handlingCostOf(batch);

/** The ids are the same on every device, so that two organisers who start at once mean the same activities. */
function seededActivities(): Activity[] {
  const blank = {
    status: 'todo',
    isDefault: true,
    budgetTzs: 0,
    spentTzs: 0,
    agreedCostTzs: 0,
    contactName: '',
    contactPhone: '',
  } as const;
  // The id is the category and the row's place from 1, such as `ibada-1`, so moving rows within
  // the preset would change which activity an id means. The title is fixed in the language in use
  // at this moment.
  return PRESET.flatMap(({ id, rows }) =>
    rows.map((names, place) => ({ ...blank, id: `${id}-${place + 1}`, category: id, title: lang(...names), logs: [] })),
  );
}

function listOf<Row>(stored: Row[] | undefined): Row[] {
  return Array.isArray(stored) ? stored : [];
}

/** Older plans named a vendor, and had the budget as their only cost. */
function normalised(activity: Activity): Activity {
  const { agreedCostTzs, budgetTzs, spentTzs } = activity;
  // A budget is taken as the agreed cost only if none was stored and nothing is spent: 500,000
  // unspent becomes 500,000 agreed, while a budget of 9 with 1 spent leaves it undefined. A stored
  // 0 stays 0.
  return {
    ...activity,
    contactName: activity.contactName || activity.vendorName,
    contactPhone: activity.contactPhone || activity.vendorPhone,
    agreedCostTzs: agreedCostTzs ?? (budgetTzs && !spentTzs ? budgetTzs : undefined),
    logs: listOf(activity.logs),
  };
}

/** A whole plan from what is stored. An empty checklist is the preset's. */
export function planOf(stored: Partial<Plan> | undefined): Plan {
  const items = listOf(stored?.items).map(normalised);
  return {
    items: items.length > 0 ? items : seededActivities(),
    categories: listOf(stored?.categories),
    bundles: listOf(stored?.bundles),
    cards: listOf(stored?.cards),
    meetings: listOf(stored?.meetings),
    meetingSeries: listOf(stored?.meetingSeries),
    schedule: stored?.schedule ?? {},
    updatedAt: stored?.updatedAt,
  };
}

/** Built-in, then the organiser's own, then any that only an activity names. */
export function categoriesOf(plan: Plan): { value: string; label: string }[] {
  // Keyed by id, so an organiser's category with a built-in id takes over its label and order
  // instead of appearing twice.
  const all = new Map(PRESET.map(({ id, names }, order) => [id, { value: id, label: lang(...names), order }]));
  for (const [place, { id, name, nameEn, nameSw, sortOrder }] of plan.categories.entries()) {
    // Falls back from the name in the current language to the plain name, and then to the id, so
    // the label is not blank.
    const label = lang(nameEn ?? '', nameSw ?? '') || name || id;
    if (id) all.set(id, { value: id, label, order: sortOrder ?? CUSTOM_CATEGORIES_FROM + place });
  }
  for (const id of plan.items.map(categoryOf)) {
    if (!all.has(id)) all.set(id, { value: id, label: id, order: UNKNOWN_CATEGORY_ORDER });
  }
  // The sort is stable, so categories with the same order, such as the unknown ones, keep the
  // order in which they were added.
  return [...all.values()].toSorted((one, other) => one.order - other.order);
}

/** Printing weighs 40 and handing out 60. */
export function cardProgress({ quantity = 0, printedCount = 0, distributedCount = 0, status }: CardBatch): number {
  // Without a quantity there is nothing to divide by, so only the status can tell whether the
  // batch is complete.
  if (quantity <= 0) return status === 'done' ? 100 : 0;
  // With 200 cards, all printed and 50 handed out, this is (200×40 + 50×60) / 200 = 55. The clamp
  // keeps counts beyond the quantity from going past 100.
  return Math.round((clamp(printedCount, 0, quantity) * 40 + clamp(distributedCount, 0, quantity) * 60) / quantity);
}

/**
 * Cancelled activities and meetings are left out of both the done and the total counts. `now` can
 * be passed in to fix the moment that decides which meetings are past.
 */
export function planProgress({ items, cards, meetings }: Plan, now = Date.now()) {
  const active = items.filter(({ status }) => status !== 'cancelled');
  const counted = meetings.filter(({ status }) => status !== 'cancelled');
  const doneItems = active.filter(isFinished).length;
  // A start that cannot be parsed gives NaN, which is not less than `now`, so such a meeting does
  // not count as held.
  const heldMeetings = counted.filter((meeting) => isLive(meeting) && Date.parse(meeting.startsAt) < now).length;
  // Parts with no entries drop out and the rest are divided by their own weights. Activities at
  // 50% and cards at 40%, with no meetings, give (55×50 + 30×40) / 85, rounded to 46.
  const parts = [
    { weight: 55, count: active.length, percent: wholePercentOf(doneItems, active.length) },
    { weight: 30, count: cards.length, percent: Math.round(sumBy(cards, cardProgress) / (cards.length || 1)) },
    { weight: 15, count: counted.length, percent: wholePercentOf(heldMeetings, counted.length) },
  ].filter(({ count }) => count > 0);
  return {
    overall: Math.round(
      sumBy(parts, (part) => part.weight * part.percent) / (sumBy(parts, (part) => part.weight) || 1),
    ),
    doneItems,
    totalItems: active.length,
    heldMeetings,
    meetingCount: counted.length,
    assignedCount: active.filter(hasContact).length,
    agreedTzs: sumBy(active, agreedCostOf) + sumBy(cards, batchCostOf),
    budgetTzs: sumBy(active, (activity) => activity.budgetTzs) + sumBy(cards, handlingCostOf),
    spentTzs: sumBy(active, (activity) => activity.spentTzs) + sumBy(cards, handlingCostOf),
  };
}

/**
 * Titles are stored in one language, so each pattern has words for both.
 */
const TIMETABLE_TITLES = [
  ['church', /kanis|church|msikit/i],
  ['reception', /ukumbi|reception|karamu/i],
  ['sendOff', /send|kusindik/i],
] as const;

/** Setting a time books the activity that stands for it. */
export function bookedByTimetable(activity: Activity, schedule: Timetable): Activity {
  // The last part whose words fit and whose time is set wins: a title with both "send" and
  // "reception" goes to the send-off if that has a time, else to the reception.
  const [part] =
    TIMETABLE_TITLES.findLast(([name, words]) => words.test(activity.title) && schedule[`${name}Time`]) ?? [];
  // Without the category check, hiring the hall would be booked as soon as the reception had a
  // time, since its Swahili title also has "ukumbi".
  if (!part || activity.category !== TIMETABLE_CATEGORY) return activity;
  return { ...activity, status: 'booked', notes: dotted(schedule[`${part}Time`], schedule[`${part}Location`]) };
}
