/*
 * Shows the calling tab: a picker for whom to call, the running session's list, and the calls of a
 * chosen day. Starting a session stores it on the device, and ending it clears it, which brings
 * the picker back. Both lists receive the pending calls together with the saved ones, so a call
 * just made counts at once. Who is waiting or called is worked out from the calls on each render
 * and stored nowhere.
 */
import { Phone, PhoneOff } from 'lucide-preact';
import { useMemo, useState } from 'preact/hooks';
import { today } from '#contract/calendar-day.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import type { Call } from '#contract/solvane/event.ts';
import { balanceOf, type Guest } from '#contract/solvane/guest.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { readStoredJson, writeStoredJson } from '#core/storage/storage.ts';
import { formatTime } from '#core/time/dates.ts';
import { randomUuid } from '#core/uuid.ts';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { amountColumn, badgeColumn, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { callSearch } from '../frame/tab-search.tsx';
import { addedWindows } from '../guests/guest-filters.ts';
import { audiences, EVENT_WORDS, groupNamer, groupOptions, TAB_NAMES } from '../words.ts';
import { callActions, markGuestCalled, pendingCalls, savedCalls } from './call-log.tsx';
import {
  callOutcomes,
  callSearchMatch,
  type CallSession,
  callSessionGuests,
  callsOnDay,
  callWhenLabel,
  isReached,
  latestCalls,
} from './call-rules.ts';

type WithCalls = InEvent & { calls: Call[] };

/**
 * Keeps the choices locally and hands over a complete session only when the button is clicked.
 */
function SessionPicker({
  workspace: { event, guests },
  onStart,
}: InEvent & { onStart: (session: CallSession) => void }) {
  // Starts with every group and registration date, limited to guests in the "outstanding"
  // audience.
  const [choice, setChoice] = useState({ guestGroup: 'all', audience: 'outstanding', range: 'all' });
  // Uses the same function as the session list, so the number on the button is the list's full
  // length. It includes guests already called today.
  const count = callSessionGuests(guests, choice).length;
  // The id is made at the click, so each start is a new session even with the same choices. An
  // empty selection cannot be started.
  const start = (
    <Button
      variant="primary"
      icon={Phone}
      disabled={count === 0}
      onClick={() => onStart({ ...choice, id: randomUuid() })}
    >
      {lang(`Start calling (${count})`, `Anza kupiga (${count})`)}
    </Button>
  );
  // Audiences ending in _phone are left out of the choice, since callSessionGuests already keeps
  // only guests who pass hasPhone.
  return (
    <Card title={lang('Whom will you call?', 'Utawapigia nani?')} footer={start}>
      <FormGrid columns={3}>
        <SelectField
          label={EVENT_WORDS.group()}
          options={[{ value: 'all', label: EVENT_WORDS.allGroups() }, ...groupOptions(event)]}
          value={choice.guestGroup}
          onChange={(guestGroup) => setChoice({ ...choice, guestGroup })}
        />
        <SelectField
          label={WORDS.status()}
          options={audiences.options().filter(({ value }) => !value.endsWith('_phone'))}
          value={choice.audience}
          onChange={(audience) => setChoice({ ...choice, audience })}
        />
        <SelectField
          label={lang('Added', 'Waliosajiliwa')}
          options={[{ value: 'all', label: lang('All time', 'Muda wote') }, ...addedWindows.options()]}
          value={choice.range}
          onChange={(range) => setChoice({ ...choice, range })}
        />
      </FormGrid>
    </Card>
  );
}

/**
 * Splits the session's guests into those to call and those called today, and shows one side at a
 * time.
 */
function SessionList({ workspace, calls, session }: WithCalls & { session: CallSession }) {
  const [side, setSide] = useState<'waiting' | 'called'>('waiting');
  // Filtering and sorting run again only when the workspace or session changes. New calls do not
  // alter who belongs to the session, only the side they are on.
  const people = useMemo(() => callSessionGuests(workspace.guests, session), [workspace, session]);
  // Counts any call made today, not only this session's, so a new session does not ask for the
  // same guest twice in a day.
  const calledToday = latestCalls(callsOnDay(calls, today()));
  // Taken from all days, because the line under a name should show an earlier call even when there
  // was none today.
  const lastCalls = latestCalls(calls);
  // Someone whose call today ended as a wrong number returns to the waiting side once the number
  // is corrected.
  const isCalled = (guest: Guest) => isReached(guest, calledToday.get(guest.id));
  const called = people.filter(isCalled);
  // The exact opposite of called, so the two counts always add up to the number of people.
  const waiting = people.filter((guest) => !isCalled(guest));
  // The group is named only when one was chosen; for "all", dotted receives false in its place.
  const title = dotted(
    session.guestGroup !== 'all' && groupNamer(workspace.event)(session.guestGroup),
    audiences.label(session.audience),
  );

  function lastCallText(guest: Guest) {
    // A guest who was never called gives undefined, so there is no line under the name.
    const call = lastCalls.get(guest.id);
    return call && dotted(callWhenLabel(call.calledAt), callOutcomes.label(call.outcome), call.notes);
  }

  // One click does two things: the link starts the call on the device and the handler records it.
  // The call therefore counts as made even if nobody answers; the outcome is noted afterwards.
  const dialLink = (guest: Guest) => (
    <LinkButton
      href={`tel:+${normalizePhone(guest.phone)}`}
      size="small"
      icon={Phone}
      onClick={() => markGuestCalled(workspace, guest, session)}
    >
      {lang('Call', 'Piga')}
    </LinkButton>
  );

  // The maximum falls back to 1 when the session has no guests, so the bar never gets a range of
  // zero, while the text beside it still reads 0/0.
  return (
    <Stack>
      <Progress
        label={title}
        value={called.length}
        max={people.length || 1}
        detail={`${called.length}/${people.length}`}
        tone="success"
      />
      <RecordList<Guest>
        label={title}
        heading={
          <Segmented
            label={TAB_NAMES.calls()}
            value={side}
            onChange={setSide}
            options={[
              { value: 'waiting', label: lang('To call', 'Wa kupiga'), count: waiting.length },
              { value: 'called', label: lang('Called today', 'Wamepigiwa leo'), count: called.length },
            ]}
          />
        }
        source={side === 'waiting' ? waiting : called}
        rowKey={(guest) => guest.id}
        search={false}
        filter={(guest) => callSearchMatch(callSearch.value, guest.fullName, guest.phone)}
        filterKey={callSearch.value}
        empty={
          side === 'waiting'
            ? lang('Everyone has been called today.', 'Wote wamepigiwa leo.')
            : lang('Nobody yet.', 'Bado hakuna.')
        }
        columns={[
          textColumn(WORDS.name(), (guest) => guest.fullName, { strong: true, detail: lastCallText }),
          phoneColumn((guest) => guest.phone, { phone: 'double' }),
          amountColumn(WORDS.balance(), balanceOf),
          { header: lang('Call', 'Piga'), align: 'end', phone: 'status', cell: dialLink },
        ]}
        rowActions={(guest) => {
          // The actions concern today's latest call. A guest waiting again after a corrected wrong
          // number still has one, so its outcome can be changed or undone.
          const call = calledToday.get(guest.id);
          return call ? callActions(workspace, call) : [];
        }}
      />
    </Stack>
  );
}

/**
 * Lists every call of one day, whoever made it and in whichever session.
 */
function CallHistory({ workspace, calls }: WithCalls) {
  const [day, setDay] = useState(today());
  const title = lang('Calls placed', 'Simu zilizopigwa');
  // Clearing the date field leaves an empty day, which is read as today. The search box shared
  // with the session list filters here too, by the name and phone stored with the call.
  return (
    <RecordList<Call>
      label={title}
      heading={<h2>{title}</h2>}
      source={callsOnDay(calls, day || today())}
      rowKey={(call) => call.id}
      search={false}
      actions={<DateField id="callDayPick" aria-label={lang('Day', 'Siku')} value={day} onChange={setDay} />}
      filter={(call) => callSearchMatch(callSearch.value, call.guestName, call.phone)}
      filterKey={callSearch.value}
      empty={lang('No calls were placed on this day.', 'Hakuna simu iliyopigwa siku hii.')}
      columns={[
        textColumn(WORDS.name(), (call) => call.guestName, { strong: true }),
        phoneColumn((call) => call.phone, { phone: 'double' }),
        textColumn(EVENT_WORDS.time(), (call) => formatTime(call.calledAt)),
        badgeColumn(lang('Outcome', 'Matokeo'), (call) => callOutcomes.look(call.outcome), {
          detail: (call) => call.notes,
        }),
      ]}
      rowActions={(call) => callActions(workspace, call)}
    />
  );
}

function CallsScreen({ workspace }: InEvent) {
  // The key holds the event's id, so each event keeps its own session on this device.
  const sessionKey = `solvane.callSession.${workspace.event.id}`;
  // Read once on the first render, so a session survives closing the page and goes on with the
  // same choices and id.
  const [session, setSession] = useState(() => readStoredJson<CallSession>(sessionKey));
  useFresh(savedCalls);

  // Storage and state change together; null ends the session in both.
  function keepSession(next: CallSession | null) {
    writeStoredJson(sessionKey, next);
    setSession(next);
  }

  // pendingCalls is shared by the whole app, so after a switch of event it may still hold another
  // event's call. Only calls to this event's guests are kept.
  const pending = pendingCalls.value.filter((call) => workspace.guestsById.has(call.guestId));
  // The picker stands outside Loaded and can be used before the calls arrive. The session list
  // waits for them, as it would otherwise show everyone as uncalled.
  return (
    <Screen
      title={TAB_NAMES.calls()}
      moreActions={[
        session && { label: lang('End session', 'Maliza kupiga'), icon: PhoneOff, run: () => keepSession(null) },
      ]}
    >
      {!session && <SessionPicker workspace={workspace} onStart={keepSession} />}
      <Loaded resource={savedCalls}>
        {(saved) => (
          <>
            {session && <SessionList workspace={workspace} calls={[...pending, ...saved]} session={session} />}
            <CallHistory workspace={workspace} calls={[...pending, ...saved]} />
          </>
        )}
      </Loaded>
    </Screen>
  );
}

export const View = eventView(CallsScreen, [savedCalls]);
