import { computed, signal } from '@preact/signals';
import type { Signature } from '#contract/solvane/event-requests.ts';
import type { Claim, EventSettings, EventSummary, FamilyEvent } from '#contract/solvane/event.ts';
import { type FamilyPot, familyPledgeProgress } from '#contract/solvane/family-pot.ts';
import type { Guest } from '#contract/solvane/guest.ts';
import type { Payment } from '#contract/solvane/payment.ts';
import { follow } from '#core/requests/changes.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { fail, failureText, mapResult, type Result, succeed } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { readAfresh } from '#core/saves/save.ts';
import { actor, memberName, tenantId } from '#core/session/session-store.ts';
import { readChoice, writeChoice } from '#core/storage/storage.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';

const EVENT_KEY = 'solvane.eventId';

export const eventData = createModuleData({
  supplies: () => ({ tenantId: tenantId() }),
  alwaysInQuery: true,
  changes: {
    // These change no figure of the workspace, and the gate must not wait for one.
    '/solvane/events/:eventId/calls': [],
    '/solvane/events/:eventId/automations/preview': [],
    '/solvane/events/:eventId/cards/pdf': [],
    '/solvane/events/:eventId/cards/list-pdf': [],
    '/solvane/events/:eventId/cards/verify': [],
    '/solvane/events/:eventId/cards/admit': [],
    '/solvane/events/:eventId/cards/sync': [],
  },
});

/** A write's body, with the company and the acting member. */
export function signed<const Body extends object>(body: Body): Signature & Body {
  const { email, phone } = actor.peek() ?? {};
  const actorDisplayName = memberName() || email || undefined;
  return {
    tenantId: tenantId(),
    actorDisplayName,
    actorEmail: email || undefined,
    actorPhone: phone || undefined,
    ...body,
  };
}

export const selectedEventId = signal(readChoice(EVENT_KEY) ?? '');

let avoidsTestEvents = true;

export function selectEvent(eventId: string): void {
  avoidsTestEvents = false;
  selectedEventId.value = eventId;
  writeChoice(EVENT_KEY, eventId || null);
}

/** The page does not open on a trial event while there is a real one; later the organiser's choice stands. */
function eventToShow(events: FamilyEvent[]): FamilyEvent | undefined {
  const isTest = (event: FamilyEvent | undefined) => /test/i.test(event?.title ?? '');
  const selected = events.find(({ id }) => id === selectedEventId.peek()) ?? events[0];
  return (avoidsTestEvents && isTest(selected) && events.find((event) => !isTest(event))) || selected;
}

export const eventList = follow(
  createResource(async () => {
    const before = selectedEventId.peek();
    const listed = await eventData.rows('GET /solvane/events', 'events?');
    if (listed.ok && selectedEventId.peek() === before) selectEvent(eventToShow(listed.data)?.id ?? '');
    return listed;
  }),
  '/solvane/events',
);

/** A resource that starts afresh with each event, so that nothing of one event is ever shown under another. */
export function perEvent<Data>(read: (params: { eventId: string }) => Promise<Result<Data>>): Resource<Data> {
  const current = computed(() => {
    const eventId = selectedEventId.value;
    return createResource(() => read({ eventId }));
  });
  const resource: Resource<Data> = {
    get state() {
      return current.value.state;
    },
    get data() {
      return current.value.data;
    },
    load: () => current.peek().load(),
    reload: (options) => current.peek().reload(options),
    invalidate: () => current.peek().invalidate(),
    recheck: () => current.peek().recheck(),
    restart: () => current.peek().restart(),
    renew: (maxAgeMs) => current.peek().renew(maxAgeMs),
    update: (change) => current.peek().update(change),
  };
  return follow(resource, '/solvane/events');
}

/** The selected event with what every tab needs of it. */
export interface Workspace {
  event: FamilyEvent;
  /** For the paths of this event's requests. */
  params: { eventId: string };
  summary: EventSummary;
  guests: Guest[];
  guestsById: Map<string, Guest>;
  payments: Payment[];
  pot: FamilyPot | undefined;
}

export function potOf(summary: EventSummary, settings: EventSettings | undefined, guests: readonly Guest[]) {
  return summary.familyPledge?.enabled ? summary.familyPledge : familyPledgeProgress(settings, guests);
}

export const workspace = perEvent(async (params): Promise<Result<Workspace>> => {
  const [record, guests, payments] = await Promise.all([
    eventData.call('GET /solvane/events/:eventId', { params }),
    eventData.rows('GET /solvane/events/:eventId/guests', 'guests', { params }),
    eventData.rows('GET /solvane/events/:eventId/payments', 'payments', { params }),
  ]);
  if (!record.ok) return record;
  if (!guests.ok) return guests;
  if (!payments.ok) return payments;
  const { event, summary = {} } = record.data;
  return succeed({
    event,
    params,
    summary,
    guests: guests.data,
    guestsById: new Map(guests.data.map((guest) => [guest.id, guest])),
    payments: payments.data,
    pot: potOf(summary, event.settings, guests.data),
  });
});

export const committeeData = perEvent((params) =>
  eventData.call('GET /solvane/events/:eventId/committees', { params }),
);
export const eventAdmins = perEvent((params) =>
  eventData.rows('GET /solvane/events/:eventId/admins', 'members', { params }),
);

/** For a form that may open from any tab. It waits for the event's figures, also for a reload that is under way. */
export function withWorkspace<Rest extends unknown[]>(open: (loaded: Workspace, ...rest: Rest) => unknown) {
  return async (...rest: Rest): Promise<void> => {
    if (!selectedEventId.peek()) await eventList.load();
    const loaded = selectedEventId.peek() && (await forDialog(workspace.load()));
    if (!loaded) return;
    if (loaded.ok) void open(loaded.data, ...rest);
    else toast(failureText(loaded), 'error');
  };
}

/** For a change to what is stored now: never a copy that the browser kept. */
export const readStoredEvent = (params: Workspace['params']) =>
  eventData.call('GET /solvane/events/:eventId', { params, cache: 'reload' });

/** Also what another organiser has recorded since the page loaded. */
export const readPayments = (params: Workspace['params']): Promise<Result<Payment[]>> =>
  readAfresh(() => eventData.rows('GET /solvane/events/:eventId/payments', 'payments', { params, cache: 'no-store' }));

export const readGuests = (params: Workspace['params']): Promise<Result<Guest[]>> =>
  readAfresh(() => eventData.rows('GET /solvane/events/:eventId/guests', 'guests', { params, cache: 'no-store' }));

export const readClaims = (params: Workspace['params']): Promise<Result<Claim[]>> =>
  readAfresh(() => eventData.rows('GET /solvane/events/:eventId/claims', 'claims', { params, cache: 'no-store' }));

export const readSettings = async ({ params }: Workspace): Promise<Result<EventSettings>> =>
  mapResult(await readStoredEvent(params), ({ event }) => event.settings ?? {});

let lastSettingsSave: Promise<unknown> = Promise.resolve();

/**
 * Settings are written whole, so the change is made to a fresh copy: another organiser's changes are kept. A text in its
 * place says why nothing is saved.
 */
export function saveSettings(
  { params }: Workspace,
  change: (stored: EventSettings, summary: EventSummary) => EventSettings | string,
  headers?: Record<string, string>,
): Promise<Result> {
  const save = lastSettingsSave.then(async () => {
    const fresh = await readAfresh(() => readStoredEvent(params));
    if (!fresh.ok) return fresh;
    const stored = fresh.data.event.settings ?? {};
    const changed = change(stored, fresh.data.summary ?? {});
    if (typeof changed === 'string') return fail(changed);
    return eventData.call('PUT /solvane/events/:eventId', {
      params,
      body: signed({ settings: { ...stored, ...changed } }),
      headers,
    });
  });
  lastSettingsSave = save.catch(reportError);
  return save;
}
