import { ScanLine } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { isNetworkFailure } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { eventList, selectedEventId, workspace } from '../event-data.ts';
import { openGate } from '../gate/gate-screen.tsx';
import { keptTitle } from '../gate/kept-gate.ts';

export const openGateLabel = () => lang('Open the gate', 'Fungua mlango');

function retryOnReturn() {
  const retry = () => void eventList.reload().then(() => workspace.reload());
  addEventListener('online', retry);
  return () => removeEventListener('online', retry);
}

function OfflineGate({ id, title }: { id: string; title: string }) {
  useEffect(retryOnReturn, []);
  return (
    <Notice
      tone="warning"
      title={title}
      actions={
        <Button variant="primary" icon={ScanLine} onClick={() => openGate({ id, title })}>
          {openGateLabel()}
        </Button>
      }
    >
      {lang(
        'No network. The gate works from the cards kept on this device, and sends who went in later.',
        'Hakuna mtandao. Mlango unatumia kadi zilizohifadhiwa kwenye kifaa hiki, na utatuma walioingia baadaye.',
      )}
    </Notice>
  );
}

/** After a reload without a network the event does not load, but its gate must open all the same. */
export function GateAlone() {
  const id = selectedEventId.value;
  const title = keptTitle(id).read();
  if (title === null) return null;
  const isUnreachable = [eventList, workspace].some(({ state: { value } }) => {
    return value.status === 'failed' && isNetworkFailure(value.failure);
  });
  return isUnreachable ? <OfflineGate id={id} title={title} /> : null;
}
