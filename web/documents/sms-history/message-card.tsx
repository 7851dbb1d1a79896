/*
 * Draws one SMS as a card: its delivery state, when and by whom it was sent, its text and a
 * foldable timeline. The state is worked out from the whole message by deliveryState and then
 * looked up in stateLooks, which the status filter and the counters use as well, so a state has
 * the same label and colour throughout the drawer.
 */
import {
  type DeliveryEvent,
  type DeliveryState,
  deliveryState,
  providerWord,
  type SmsMessage,
} from '#contract/documents/sms-history.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { Row } from '#ui/screen/layout.tsx';

/**
 * Built anew on each call, so that lang runs when the labels are drawn and not once while the
 * module loads. The Record type makes a state without a look a compile error.
 */
export function stateLooks(): Record<DeliveryState, BadgeLook> {
  return {
    delivered: { label: lang('Delivered', 'Imefika'), tone: 'success' },
    failed: { label: lang('Failed', 'Imeshindwa'), tone: 'danger' },
    sent: { label: lang('Sent', 'Imetumwa'), tone: 'info' },
    pending: { label: lang('Pending', 'Inasubiri'), tone: 'warning' },
    simulated: { label: lang('Simulated', 'Ya majaribio'), tone: 'neutral' },
  };
}

/**
 * Each optional part brings its own brackets or dash, so a missing one leaves no empty marks
 * behind.
 */
function TimelineLine({ occurredAt, status, providerState, source, detail }: DeliveryEvent) {
  return (
    <p>
      {formatDateTime(occurredAt)} · <b>{status}</b>
      {providerState && ` (${providerState})`}
      {source && ` [${source}]`}
      {detail && ` — ${detail}`}
    </p>
  );
}

/**
 * Shared with the counters, which pass the total; a card whose message has no count passes 1.
 */
export const segmentsText = (count: number) => lang(`${count} seg`, `sehemu ${count}`);

export function MessageCard({ message }: { message: SmsMessage }) {
  // Only an absent timeline becomes an empty list; the card then says that no events were
  // recorded.
  const { createdAt, deliveredAt, senderId, segmentCount, timeline = [] } = message;
  const state = deliveryState(message);
  const { label, tone } = stateLooks()[state];
  const word = providerWord(message);
  // The provider's word is shown only where it adds something: DELIVERED beside the state
  // delivered is dropped, while EXPIRED beside failed is kept. Parts that don't apply are left as
  // falsy values for dotted.
  const facts = [
    formatDateTime(createdAt),
    word.toLowerCase() !== state && word,
    deliveredAt && lang('delivered ', 'imefika ') + formatDateTime(deliveredAt),
  ];

  return (
    <article class="sms-card">
      <Row justify="between">
        <Row>
          <Badge tone={tone}>{label}</Badge>
          <Text size="small" tone="neutral">
            {dotted(...facts)}
          </Text>
        </Row>
        <Text size="small" tone="neutral">
          {dotted(senderId, segmentsText(segmentCount ?? 1))}
        </Text>
      </Row>
      <Text block>{message.body}</Text>
      {message.messageGroup && (
        <Text size="small" tone="neutral">
          {message.messageGroup}
        </Text>
      )}
      <details>
        <summary>{lang('Delivery timeline', 'Historia ya uwasilishaji')}</summary>
        {timeline.map((event) => (
          <TimelineLine {...event} />
        ))}
        {timeline.length === 0 && (
          <p>
            {lang('No delivery events recorded for this message.', 'Hakuna matukio ya uwasilishaji kwa ujumbe huu.')}
          </p>
        )}
      </details>
    </article>
  );
}
