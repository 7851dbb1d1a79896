/*
 * Shows dialogs, drawers and questions, and lists their answers in the card's description. Opening
 * one returns a promise, and `note` adds what it resolves with to the list. The customer dialog
 * also shows how overlays combine, since it can open a drawer on top of itself or step aside for
 * it.
 */
import { useSignal } from '@preact/signals';
import { Button } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CancelButton, Dialog, Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog, useDialog, type CloseDialog } from '#ui/overlay/open-dialog.tsx';
import { vxAlert, vxConfirm, vxPrompt } from '#ui/overlay/questions.tsx';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';

/**
 * Returns the promise of the drawer, which lets a caller wait until it has closed.
 */
function openHistory() {
  return openDialog(() => (
    <Drawer title="History" size="small">
      Nothing has changed yet.
    </Drawer>
  ));
}

/**
 * Closes with the typed name, which becomes the answer of the `openDialog<string>` call that
 * opened it.
 */
function CustomerDialog({ close }: { close: CloseDialog<string> }) {
  const name = useSignal('');
  const { hideWhile } = useDialog();
  // Any typed text counts as unsaved, even a single space; an empty box does not.
  useUnsavedGuard(() => name.value !== '');
  const footer = (
    <>
      <CancelButton />
      <Button type="submit" variant="primary">
        Choose
      </Button>
    </>
  );
  return (
    <Dialog
      title="Find a customer"
      description="By name or phone number."
      footer={footer}
      onSubmit={() => close(name.value)}
    >
      <SearchBox sendsForm placeholder="Name" value={name.value} onInput={(text) => (name.value = text)} />
      <Row>
        <Button onClick={openHistory}>Stack a drawer</Button>
        <Button onClick={() => hideWhile(openHistory())}>Step aside</Button>
        <Menu actions={[{ label: 'Say hello', run: () => toast('Habari', 'info') }]} />
      </Row>
    </Dialog>
  );
}

export function Showcase() {
  const answers = useSignal<string[]>([]);
  // Builds a new array, because pushing into the old one would not notify the signal. `String`
  // makes every answer printable: `true` is listed as "true" and a missing answer as "undefined"
  // or "null".
  const note = (answer: unknown) => (answers.value = [...answers.value, String(answer)]);
  // Settles after its answer has been noted. "Ask thrice" starts three questions at once without
  // waiting in between, and each answer is added to the list as it stands at that moment, so none
  // is lost.
  const confirmDelete = () => vxConfirm('Delete INV-0042?', { danger: true, okText: 'Delete' }).then(note);
  return (
    <Card title="Dialogs and questions" description={`Answers: ${answers.value.join(', ')}`}>
      <Row>
        <Button onClick={() => openDialog<string>((close) => <CustomerDialog close={close} />).then(note)}>
          Dialog
        </Button>
        <Button onClick={() => vxAlert('12 invoices were sent.\n\n2 had no address.')}>Alert</Button>
        <Button onClick={confirmDelete}>Confirm</Button>
        <Button
          onClick={() => Promise.all([confirmDelete(), confirmDelete(), vxConfirm('Tell the customer?').then(note)])}
        >
          Ask thrice
        </Button>
        <Button onClick={() => vxPrompt('Why is it rejected?', '', { multiline: true }).then(note)}>Prompt</Button>
      </Row>
    </Card>
  );
}
