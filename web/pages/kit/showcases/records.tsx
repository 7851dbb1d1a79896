/*
 * Shows a message thread with a composer, once in a card on the page and once as a tab of a record
 * drawer opened by a button. Each conversation keeps its own signal, so a message sent in one does
 * not appear in the other. Sending goes from the composer through `send`, which either refuses or
 * appends to that signal and so redraws the thread.
 */
import { useSignal } from '@preact/signals';
import { Pencil } from 'lucide-preact';
import { MEGABYTE } from '#core/files/file-size.ts';
import { succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer } from '#ui/overlay/record-drawer.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { MessageComposer } from '#widgets/message-thread/message-composer.tsx';
import { MessageThread } from '#widgets/message-thread/message-thread.tsx';

const MESSAGE_COUNT = 120;
const MINUTES_APART = 2;

/**
 * Oldest first, two minutes apart and counted back from module load: message 1 lies 240 minutes
 * back, message 120 two minutes. Messages 1, 4, 7 and so on are the user's own.
 */
const EARLIER_MESSAGES = Array.from({ length: MESSAGE_COUNT }, (_, index) => ({
  text: `Message ${index + 1}`,
  own: index % 3 === 0,
  sentAt: new Date(Date.now() - (MESSAGE_COUNT - index) * MINUTES_APART * 60_000),
}));

/** A message that holds "fail" is refused. */
function Conversation() {
  // Both conversations start from the same shared array, so it must not be changed in place.
  const messages = useSignal(EARLIER_MESSAGES);

  function send(text: string, files: File[]) {
    if (text.includes('fail')) return false;
    // Attachments are represented by their names, one per line below the text; the file contents
    // are not kept.
    const written = [text, ...files.map((file) => file.name)].join('\n');
    // Assigns a new array because a signal notifies on a changed reference; a `push` would redraw
    // nothing and would alter the shared starting messages.
    messages.value = [...messages.value, { text: written, own: true, sentAt: new Date() }];
    return true;
  }

  // The index can serve as key because messages are only ever appended, so earlier ones keep their
  // position. The first unread key is "118", which is message 119, leaving the last two unread;
  // neither is the user's own.
  return (
    <>
      <MessageThread
        messages={messages.value}
        messageKey={(_message, index) => String(index)}
        firstUnread={String(MESSAGE_COUNT - 2)}
        describe={({ text, own, sentAt }) => ({
          author: own ? 'Asha Mwinyi' : 'Juma Mrisho',
          own,
          sentAt,
          body: text,
          delivery: own ? 'seen' : undefined,
        })}
      />
      <MessageComposer placeholder="Write a message" files={{ multiple: true, maxBytes: MEGABYTE }} onSend={send} />
    </>
  );
}

function CaseDrawer() {
  const source = useResource(async () => succeed({ title: 'Mushi v. Bahari Ltd', number: 'CASE-0042' }));
  return (
    <RecordDrawer<{ title: string; number: string }>
      source={source}
      kind="Case"
      describe={({ title, number }) => ({
        name: title,
        description: number,
        badge: { label: 'Open', tone: 'success' },
        actions: [
          { label: 'Edit', icon: Pencil, run: () => toast('Edit', 'info') },
          { label: 'Close case', danger: true, run: () => toast('Close case', 'info') },
        ],
        tabs: [
          { id: 'overview', label: 'Overview', content: <p>A claim for unpaid deliveries of cement.</p> },
          { id: 'messages', label: 'Messages', count: MESSAGE_COUNT, content: <Conversation /> },
        ],
      })}
    />
  );
}

export function Showcase() {
  return (
    <>
      <Row>
        <Button onClick={() => void openDialog(() => <CaseDrawer />)}>Record drawer</Button>
      </Row>
      <Card title="Message thread">
        <Conversation />
      </Card>
    </>
  );
}
