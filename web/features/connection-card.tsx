import type { LucideIcon } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { type Failure, failureText } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { dataOf, type Loadable, Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { SubmitButton } from '#ui/form/form.tsx';
import type { FormStatus } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import type { Tone } from '#ui/theme/tone.ts';

/** The badge of a service: what it is connected as, or that it is not. */
export function connectionLook(connectedAs: string | false | undefined): BadgeLook {
  return connectedAs
    ? { label: `✓ ${connectedAs}`, tone: 'success' }
    : { label: lang('Not configured', 'Haijasanidiwa') };
}

export const couldNotRemove = (failure: Failure) =>
  lang('Could not remove: ', 'Imeshindwa kuondoa: ') + failureText(failure);

/** The line in which a card tells how its last request went. */
export interface CardMessage {
  tone: Tone;
  text: string;
}

interface ConnectionCardProps<Data> {
  icon: LucideIcon;
  title: string;
  description: string;
  resource: Loadable<Data>;
  status: (data: Data) => BadgeLook;
  message?: CardMessage | undefined;
  /** Unfolded in place of the rest, where no later read that fails can take it off the screen half-filled. */
  form?: ComponentChildren;
  children: (data: Data) => ComponentChildren;
}

/** An outside service. It has no badge until its state is known, so a failed read never passes for "Not configured". */
export function ConnectionCard<Data>({
  resource,
  status,
  message,
  form,
  children,
  ...card
}: ConnectionCardProps<Data>) {
  const { icon, title, description } = card;
  const data = dataOf(resource);
  const look = data === undefined ? undefined : status(data);
  return (
    <Card icon={icon} title={title} actions={look && <Badge tone={look.tone}>{look.label}</Badge>}>
      <Text tone="neutral">{description}</Text>
      {form || <Loaded resource={resource}>{children}</Loaded>}
      {message && <Notice tone={message.tone}>{message.text}</Notice>}
    </Card>
  );
}

/** Ends a form that a card unfolds. */
export function CredentialsFooter({ form, onCancel }: { form: FormStatus; onCancel: () => void }) {
  useUnsavedGuard(() => form.dirty.value);
  return (
    <Row justify="end">
      <Button onClick={onCancel}>{WORDS.cancel()}</Button>
      <SubmitButton of={form} />
    </Row>
  );
}
