/*
 * Shows whether one notification sender is connected, and lets an administrator connect, edit,
 * test and remove it. The card reads notificationSettings and picks out its own sender through
 * `senderOf`; the wording, form and requests come from the props, so the same card serves
 * different senders. Two signals drive the rest: `editing` opens the form, and `message` holds the
 * latest news of a save or a test.
 */
import { useSignal } from '@preact/signals';
import { type LucideIcon, Send } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { isAdministrator } from '#contract/auth/role-access.ts';
import type { NotificationSettings } from '#contract/notifications/senders.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { actor } from '#core/session/session-store.ts';
import { AdministratorSetsUp } from '#features/team/administrator-sets-up.tsx';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Row } from '#ui/screen/layout.tsx';
import { type CardMessage, ConnectionCard, connectionLook, couldNotRemove } from './connection-card.tsx';
import { notificationSettings } from './notification-settings.ts';

interface SenderCardProps<Sender> {
  icon: LucideIcon;
  title: string;
  description: string;
  /**
   * Undefined means that nothing is connected, and the button then offers to connect and not to
   * edit.
   */
  senderOf: (settings: NotificationSettings) => Sender | undefined;
  nameOf: (sender: Sender) => string;
  /**
   * Has to call onSaved or onCancel when it is done, as nothing else here closes it.
   */
  form: (props: {
    saved: Sender | undefined;
    onSaved: (sender: Sender) => void;
    onCancel: () => void;
  }) => ComponentChildren;
  savedText: (sender: Sender) => string;
  testLabel: string;
  /** Tells how it goes, as often as there is news. */
  test: (tell: (message: CardMessage) => void, sender: Sender | undefined) => unknown;
  /** The company can send, and so test, without a sender of its own: on bought credits. */
  worksWithout?: boolean;
  /** Left out where the sender is removed elsewhere. */
  removal?: { question: string; request: () => Promise<Result> };
  facts?: (sender: Sender, settings: NotificationSettings) => ComponentChildren;
}

/** Connects, tests and removes one of the company's own senders. */
export function SenderCard<Sender>(props: SenderCardProps<Sender>) {
  const { icon, title, description, senderOf, nameOf, removal } = props;
  // The object around `saved` tells two cases apart: undefined is a closed form, while `{ saved:
  // undefined }` is an open one for a new sender.
  const editing = useSignal<{ saved: Sender | undefined }>();
  const message = useSignal<CardMessage>();

  // Old news is cleared first, so the outcome of an earlier test does not stand beside the open
  // form.
  function edit(saved: Sender | undefined) {
    message.value = undefined;
    editing.value = { saved };
  }

  const close = () => (editing.value = undefined);

  // The sender is used for the wording alone; status and body go on reading notificationSettings.
  function onSaved(sender: Sender) {
    close();
    message.value = { tone: 'success', text: props.savedText(sender) };
  }

  // The message is cleared only when runRequest gives a truthy answer, so otherwise the earlier
  // news stays.
  async function remove({ question, request }: NonNullable<typeof removal>) {
    if (await runRequest({ confirm: question, request, failure: couldNotRemove })) message.value = undefined;
  }

  function body(settings: NotificationSettings) {
    const saved = senderOf(settings);
    // Decides the buttons below. An administrator can test when a sender is saved or the company
    // can send without one; anybody else can test only in the second case, even if a sender is
    // saved.
    const mayChange = isAdministrator(actor.value);
    return (
      <>
        {saved && props.facts?.(saved, settings)}
        {!mayChange && <AdministratorSetsUp />}
        <Row>
          {mayChange && (
            <Button onClick={() => edit(saved)}>{saved ? WORDS.edit() : lang('Connect', 'Unganisha')}</Button>
          )}
          {(mayChange ? saved || props.worksWithout : props.worksWithout) && (
            <Button icon={Send} onClick={() => props.test((told) => (message.value = told), saved)}>
              {props.testLabel}
            </Button>
          )}
          {saved && removal && mayChange && (
            <Button variant="ghost" onClick={() => remove(removal)}>
              {WORDS.remove()}
            </Button>
          )}
        </Row>
      </>
    );
  }

  return (
    <ConnectionCard
      icon={icon}
      title={title}
      description={description}
      resource={notificationSettings}
      status={(settings) => {
        // Passes the name on, or undefined when nothing is connected, so nameOf is not called
        // without a sender.
        const sender = senderOf(settings);
        return connectionLook(sender && nameOf(sender));
      }}
      message={message.value}
      form={editing.value && props.form({ ...editing.value, onSaved, onCancel: close })}
    >
      {body}
    </ConnectionCard>
  );
}
