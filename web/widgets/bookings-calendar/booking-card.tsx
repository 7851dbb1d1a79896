/*
 * Draws one booking as a collapsible card: a button showing the kind, source, status, title, times
 * and place, with the details below it while `isOpen` is true. The card keeps no state, so the
 * parent decides which card is open and what a click does. All props are passed on to the detail
 * part, which picks its buttons from the handlers and the booking's own fields.
 */
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { Row } from '#ui/screen/layout.tsx';
import {
  clockTime,
  KIND_TONES,
  kindOf,
  prettyStatus,
  shownSource,
  type BookingItem,
  type BookingLabels,
} from './booking-rules.ts';

export interface BookingHandlers {
  statusLabels?: Record<string, string>;
  /**
   * Without this handler the resend button is left out, even for a booking with `canNotify`.
   */
  onResend?: (item: BookingItem) => unknown;
  onEdit?: (item: BookingItem) => unknown;
  /**
   * Takes precedence over the link: when it is given and the booking has a `matterId`, the open
   * button calls it and `href` goes unused.
   */
  onMatter?: (matterId: string) => unknown;
}

interface BookingCardProps extends BookingHandlers {
  item: BookingItem;
  labels: BookingLabels;
  isOpen: boolean;
  onClick: () => void;
}

function Detail({ item, labels, onResend, onEdit, onMatter }: BookingCardProps) {
  const { matterId, assigneeNames = [] } = item;
  // The pattern runs first, so a link must start with `/`, `http:` or `https:` before `safeWebUrl`
  // sees it. A missing link is tested as an empty string, fails, and leaves `false`, which draws
  // nothing.
  const href = /^(\/|https?:)/i.test(item.href ?? '') && safeWebUrl(item.href);
  return (
    <div class="vbc-card-detail">
      {item.detail && <p>{item.detail}</p>}
      {assigneeNames.length > 0 && <p class="muted">{`${labels.assignedTo}: ${assigneeNames.join(', ')}`}</p>}
      <Row class="vbc-card-actions">
        {item.canNotify && onResend && (
          <Button size="small" onClick={() => onResend(item)}>
            {labels.resend}
          </Button>
        )}
        {item.editable && (
          <Button size="small" onClick={() => onEdit?.(item)}>
            {labels.edit}
          </Button>
        )}
        {matterId && onMatter ? (
          <Button size="small" onClick={() => onMatter(matterId)}>
            {labels.open}
          </Button>
        ) : (
          href && (
            <LinkButton size="small" href={href}>
              {labels.open}
            </LinkButton>
          )
        )}
      </Row>
    </div>
  );
}

export function BookingCard(props: BookingCardProps) {
  const { item, labels, isOpen } = props;
  const kind = kindOf(item);
  // Empty texts are dropped here because the card puts a ` · ` before each one that remains.
  const about = [shownSource(item), prettyStatus(item.status ?? '', props.statusLabels)].filter(Boolean);
  // Filtering before joining keeps the dash out when one time is missing: a start without an end
  // reads `9:05 AM`.
  const times = [clockTime(item.startsAt), clockTime(item.endsAt)].filter(Boolean).join(' – ');

  return (
    <div class={classNames('vbc-card', isOpen && 'open')} data-tone={KIND_TONES[kind]}>
      <button type="button" data-vbc-item={item.id} aria-expanded={isOpen} onClick={props.onClick}>
        <span class="vbc-card-meta">
          <strong>{labels[kind]}</strong>
          {about.map((text) => ` · ${text}`)}
        </span>
        <span class="vbc-card-title">{item.title || labels[kind] || lang('Booking', 'Ratiba')}</span>
        <span class="vbc-card-meta">{dotted(times, item.location)}</span>
      </button>
      {isOpen && <Detail {...props} />}
    </div>
  );
}
