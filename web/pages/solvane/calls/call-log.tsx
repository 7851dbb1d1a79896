/*
 * Records calls to guests and offers the actions on a recorded call. Calls from the server live in
 * savedCalls; a call still being saved stands in pendingCalls as a placeholder until the reload
 * has finished. The outcome form and the undo both work on the server's record, so callActions
 * holds them back while the call is pending.
 */
import { signal } from '@preact/signals';
import type { Call } from '#contract/solvane/event.ts';
import type { Guest } from '#contract/solvane/guest.ts';
import { lang } from '#core/language.ts';
import { saveOnce } from '#core/saves/save.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { eventData, perEvent, signed, type Workspace } from '../event-data.ts';
import { EVENT_WORDS } from '../words.ts';
import { callOutcomes, type CallSession } from './call-rules.ts';

/** Lets the device start the call from its link before the list is drawn again. */
const DIAL_DELAY_MS = 350;

export const savedCalls = perEvent((params) =>
  eventData.rows('GET /solvane/events/:eventId/calls', 'calls', { params }),
);

/** Shown as made while they are being saved. */
export const pendingCalls = signal<readonly Call[]>([]);

/**
 * Adds a placeholder after a short delay, saves the call, reloads the list and then takes the
 * placeholder away. A failed save gives a toast, and the guest returns to the list to call.
 */
export async function markGuestCalled({ params }: Workspace, guest: Guest, session: CallSession): Promise<void> {
  const logged = { guestId: guest.id, sessionId: session.id, sessionFilter: session.audience };
  const calledAt = new Date().toISOString();
  // Has the fields of a real call, so the lists can show it unchanged. A missing phone becomes ''.
  const placeholder = {
    ...logged,
    id: `pending-${Date.now()}`,
    guestName: guest.fullName,
    phone: guest.phone ?? '',
    outcome: 'called',
    calledAt,
  };
  // The timer runs alongside the save. If everything is done within 350 ms, the placeholder never
  // appears.
  const showing = setTimeout(() => (pendingCalls.value = [placeholder, ...pendingCalls.value]), DIAL_DELAY_MS);

  const saved = await saveOnce(() =>
    eventData.call('POST /solvane/events/:eventId/calls', { params, body: signed(logged) }),
  );
  // The reload is awaited before the placeholder goes; otherwise the guest would briefly look
  // uncalled.
  if (saved.ok) await savedCalls.reload();
  else toast(lang('Could not save this call', 'Imeshindikana kuhifadhi simu hii'), 'error');
  // Needed when the save ends before the delay, or the placeholder would be added after its
  // removal and stay.
  clearTimeout(showing);
  // Compares the object itself, so other calls still being saved keep their placeholders.
  pendingCalls.value = pendingCalls.value.filter((call) => call !== placeholder);
}

type CallParams = { eventId: string; callId: string };

/**
 * Gives the form's starting values and is also handed to editedRecord, so both see missing notes
 * as ''.
 */
const outcomeOf = ({ outcome, notes = '' }: Call) => ({ outcome, notes });

function showCallOutcome(params: CallParams, call: Call): void {
  void openFormDialog({
    title: lang('Outcome', 'Matokeo'),
    description: call.guestName,
    size: 'small',
    initial: outcomeOf(call),
    record: editedRecord(
      () => eventData.rows('GET /solvane/events/:eventId/calls', 'calls', { params }),
      'id',
      call,
      outcomeOf,
    ),
    submit: (values) =>
      eventData.call('PATCH /solvane/events/:eventId/calls/:callId', { params, body: signed(values) }),
    onSaved: savedCalls.invalidate,
    success: EVENT_WORDS.saved(),
    body: ({ fields }) => (
      <>
        <RadioField
          field={fields.outcome}
          aria-label={lang('Outcome', 'Matokeo')}
          layout="column"
          options={callOutcomes.options()}
        />
        <TextField field={fields.notes} label={WORDS.notes()} />
      </>
    ),
  });
}

/**
 * Deletes the call and passes savedCalls for reloading, since the guest's place on the list
 * follows from the calls.
 */
function undoCall(params: CallParams): Promise<boolean> {
  return runRequest({
    confirm: lang(
      'Remove this call mark? They go back on the list to call.',
      'Ondoa alama ya kupigiwa? Mtu huyu atarudi kwenye orodha ya wa kupiga.',
    ),
    request: () => eventData.call('DELETE /solvane/events/:eventId/calls/:callId', { params }),
    failure: () => lang('Could not remove', 'Imeshindikana kuondoa'),
    reload: savedCalls,
  });
}

export function callActions(workspace: Workspace, call: Call): Action[] {
  const params = { ...workspace.params, callId: call.id };
  // Checks at the moment of the click, not when the menu is built. A placeholder's id is made up
  // on the device, so the server could not find the call by it. peek reads the signal without
  // subscribing the component to it.
  const onceSaved = (run: () => unknown) => () =>
    pendingCalls.peek().includes(call)
      ? toast(lang('Hold on — the call is still saving', 'Subiri kidogo, simu bado inahifadhiwa'), 'info')
      : run();
  return [
    { label: lang('Outcome', 'Matokeo'), run: onceSaved(() => showCallOutcome(params, call)) },
    { label: lang('Undo', 'Tendua'), danger: true, run: onceSaved(() => undoCall(params)) },
  ];
}
