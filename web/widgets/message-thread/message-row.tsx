/*
 * Draws one message of a thread: the avatar, the bubble with its text and stamp, then a footer and
 * a menu. It works from a `MessageLook` and keeps no state of its own. Whether a row is grouped is
 * decided by the caller, since that depends on the message before it.
 */
import { Check, CheckCheck, CircleAlert, Clock } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { formatTime } from '#core/time/dates.ts';
import { type Action, Menu } from '#ui/actions/menu.tsx';
import { classNames } from '#ui/class-names.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * The keys also make up the `Delivery` type, so a new state starts here and then needs its words
 * below. Delivered and seen share an icon; the label and `data-delivery` tell them apart.
 */
const DELIVERY_ICONS = { sending: Clock, sent: Check, delivered: CheckCheck, seen: CheckCheck, failed: CircleAlert };

type Delivery = keyof typeof DELIVERY_ICONS;

const deliveries = vocabulary<Delivery>({
  sending: ['Sending', 'Unatumwa'],
  sent: ['Sent', 'Umetumwa'],
  delivered: ['Delivered', 'Umefika'],
  seen: ['Seen', 'Umesomwa'],
  failed: ['Not sent', 'Haujatumwa'],
});

export interface MessageLook {
  author: string;
  authorId?: string | undefined;
  /** In place of the author's initials: a photo, a mark of presence. */
  avatar?: ComponentChildren;
  /** The reader's own messages stand at the right. */
  own?: boolean;
  sentAt?: string | Date | undefined;
  /** A plain text keeps its line breaks. */
  body: ComponentChildren;
  delivery?: Delivery | undefined;
  /** Under the bubble: reactions, a count of replies, a way to send again. */
  footer?: ComponentChildren;
  actions?: OptionalItems<Action>;
}

/**
 * Only a failure spells out its label beside the icon. For the other states the words are in the
 * title and in a visually hidden span.
 */
function DeliveryMark({ delivery }: { delivery: Delivery }) {
  const Icon = DELIVERY_ICONS[delivery];
  const label = deliveries.label(delivery);
  return (
    <span class="message-delivery" data-delivery={delivery} title={label}>
      <Icon size={14} aria-hidden="true" />
      <span class={delivery === 'failed' ? undefined : 'visually-hidden'}>{label}</span>
    </span>
  );
}

/**
 * A grouped row keeps its avatar cell, though empty, and leaves the author out of the markup
 * altogether. The first row of the reader's own group still carries the name, but hidden from
 * sight. A string body gets a paragraph, while anything else is placed as it comes.
 */
export function MessageRow({ look, grouped }: { look: MessageLook; grouped: boolean }) {
  const { author, own, sentAt, body, delivery } = look;
  return (
    <div class={classNames('message', own && 'message-own', grouped && 'message-grouped')}>
      <div class="message-avatar">{!grouped && (look.avatar ?? <Avatar name={author} />)}</div>
      <div class="message-content">
        <div class="message-bubble">
          {!grouped && <strong class={own ? 'visually-hidden' : 'message-author'}>{author}</strong>}
          {typeof body === 'string' ? <p class="message-text">{body}</p> : body}
          {(sentAt || delivery) && (
            <div class="message-stamp">
              {sentAt && formatTime(sentAt)}
              {delivery && <DeliveryMark delivery={delivery} />}
            </div>
          )}
        </div>
        {look.footer}
      </div>
      {look.actions && <Menu size="small" actions={look.actions} />}
    </div>
  );
}
