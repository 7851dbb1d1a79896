/*
 * Puts the gate on a full-size dialog: network state, name of the device, camera, entry form,
 * matches and verdict. A session made per event holds what is shown, and camera, form and list all
 * feed into it; the screen itself only renders its signals. The network line stands apart and
 * keeps the waiting admissions and the roster in step with the server.
 */
import { useSignal } from '@preact/signals';
import { useEffect, useMemo, useReducer, useRef } from 'preact/hooks';
import { MINUTE_MS } from '#contract/durations.ts';
import { formatPhone } from '#contract/phone-number.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { usePolling } from '#core/time/polling.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { vxPrompt } from '#ui/overlay/questions.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { fetchQrLibrary } from './camera-reader.ts';
import { deviceLabel, entryNumber, gateSync, queue } from './device-roster.ts';
import { GateCamera } from './gate-camera.tsx';
import { createGateSession } from './gate-session.ts';
import { VerdictPanel } from './verdict-panel.tsx';
import './gate.css';

/**
 * The waiting count is read from storage during render and is not a signal, so each finished sync
 * forces a repaint to show what is left.
 */
function NetworkLine({ eventId }: { eventId: string }) {
  const isOnline = useSignal(navigator.onLine);
  const [, repaint] = useReducer((rounds: number) => rounds + 1, 0);
  const waiting = queue.list(eventId).length;
  const sync = () => gateSync(eventId).then(repaint);
  usePolling(sync, MINUTE_MS);
  useEffect(() => {
    // One abort removes both listeners when the event changes or the line goes away.
    const listening = new AbortController();
    function follow() {
      isOnline.value = navigator.onLine;
      void sync();
    }
    for (const change of ['online', 'offline']) addEventListener(change, follow, { signal: listening.signal });
    // Called at once as well, so a gate that opens syncs without waiting for a change of network.
    // When offline, the sync ends without sending.
    follow();
    return () => listening.abort();
  }, [eventId]);
  return (
    <span id="hgNet" role="status">
      <Badge tone={isOnline.value ? 'success' : 'warning'}>
        {dotted(
          isOnline.value ? lang('Online', 'Mtandaoni') : lang('Offline', 'Nje ya mtandao'),
          waiting > 0 && `${waiting} ${lang('to sync', 'zinasubiri kusawazishwa')}`,
        )}
      </Badge>
    </span>
  );
}

type GateEvent = Pick<FamilyEvent, 'id' | 'title'>;

/**
 * Shows the name that the admissions of this device carry.
 */
function DeviceName() {
  const name = useSignal(deviceLabel.read());
  async function rename() {
    const typed = await vxPrompt(lang('Name of this gate', 'Jina la mlango huu'), name.value ?? '');
    // Null means the question was cancelled and keeps the old name; a blank answer gets past this
    // and clears it.
    if (typed === null) return;
    deviceLabel.write(typed.trim().slice(0, 40) || null);
    // Read back from storage, so the button shows what was really kept.
    name.value = deviceLabel.read();
  }
  return (
    <Button variant="link" size="small" onClick={rename}>
      {name.value ?? lang('Name this gate', 'Upe mlango jina')}
    </Button>
  );
}

function GateScreen({ event }: { event: GateEvent }) {
  const entryBox = useRef<HTMLInputElement>(null);
  // Kept across renders, because a new session would lose the entry and the verdict. The field is
  // looked up only when focus is asked for, since it does not exist yet while the session is made.
  const gate = useMemo(() => createGateSession(event.id, () => entryBox.current?.focus()), [event.id]);
  // Loads the QR decoder as soon as the gate opens, so that it may be at hand if the network fails
  // before the camera is used.
  useEffect(() => void fetchQrLibrary(), []);
  // Undefined matches mean that no search is on show, while an empty list means that a search
  // found nobody. The verdict appears only when there are no matches to choose from.
  const [matches, verdict] = [gate.matches.value, gate.verdict.value];

  function submit(sent: Event) {
    // Without this the browser would send the form itself and reload the page.
    sent.preventDefault();
    void gate.submit();
  }

  return (
    <Dialog title={lang('Gate', 'Mlangoni')} description={event.title} size="full">
      <Stack class="gate">
        <Row justify="between">
          <NetworkLine eventId={event.id} />
          <DeviceName />
        </Row>
        <GateCamera state={gate.camera.value} onState={gate.switchCamera} onDetect={gate.check} />
        <form class="gate-entry" onSubmit={submit}>
          <TextField
            label={lang('Card number, name or phone', 'Namba ya kadi, jina au simu')}
            value={gate.entry.value}
            onChange={(text) => gate.type(text, entryBox.current?.selectionEnd === text.length)}
            inputRef={entryBox}
            autoComplete="off"
          />
          <Button type="submit">{lang('Check', 'Kagua')}</Button>
        </form>
        {matches?.length === 0 && <p class="muted">{lang('No match.', 'Hakuna anayelingana.')}</p>}
        {matches && matches.length > 0 && (
          <ItemList label={lang('Matching cards', 'Kadi zinazolingana')}>
            {matches.map((card) => (
              <Item
                key={card.guestId}
                title={card.displayName}
                detail={dotted(entryNumber(card), formatPhone(card.phone), card.companionName)}
                trailing={`${card.admitted ?? 0}/${card.persons ?? 0}`}
                onClick={() => gate.pick(card)}
              />
            ))}
          </ItemList>
        )}
        {verdict && !matches && <VerdictPanel verdict={verdict} onAdmit={gate.admit} />}
      </Stack>
    </Dialog>
  );
}

export const openGate = (event: GateEvent) => openDialog(() => <GateScreen event={event} />);
