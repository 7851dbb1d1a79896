/*
 * Draws one entry of the activity list: a date badge or an icon, then the name and whichever of
 * the other parts are given. The name is a button only when the entry has something to open, so
 * the keyboard can reach it.
 */
import { lang } from '#core/language.ts';
import { openExternal, safeWebUrl } from '#core/outside-text/safe-url.ts';
import { monthName } from '#core/time/dates.ts';
import { deviceDay } from '#core/time/device-day.ts';
import { classNames } from '#ui/class-names.ts';

export interface ActivityRow {
  /** Usually one emoji. A `date` replaces it with a month and day badge. */
  icon?: string;
  name?: string;
  meta?: string;
  note?: string;
  date?: string;
  imageUrl?: string;
  href?: string;
  linkLabel?: string;
  /** Takes precedence over `href` for a click on the entry. */
  onClick?: () => unknown;
}

function DateBadge({ date }: { date: string }) {
  const day = deviceDay(date);
  // Cuts by position, so `day` must be in year-month-day order. A month of "03" is looked up as 3,
  // and its digits stand in if no name comes back; a day of "07" is shown as "7".
  const month = day.slice(5, 7);
  return (
    <div class="ad-row-date">
      <span class="m">{monthName(Number(month), 'short').toUpperCase() || month}</span>
      <span class="d">{day.slice(8, 10).replace(/^0/, '')}</span>
    </div>
  );
}

export function ActivityEntry(row: ActivityRow) {
  // An address that comes back empty from this check gives neither a click nor a link.
  const href = safeWebUrl(row.href);
  const name = row.name || lang('Recorded', 'Imerekodiwa');
  // With both `onClick` and `href`, the name runs `onClick` while the link below still leads to
  // the address.
  const open = row.onClick ?? (href ? () => openExternal(href) : undefined);

  return (
    <li class={classNames('ad-row', open && 'ad-row-clickable')}>
      {row.date ? (
        <DateBadge date={row.date} />
      ) : (
        <div class="ad-row-icon" aria-hidden="true">
          {row.icon || '•'}
        </div>
      )}
      <div class="ad-row-main">
        {open ? (
          <button type="button" class="ad-row-name" onClick={() => open()}>
            {name}
          </button>
        ) : (
          <div class="ad-row-name">{name}</div>
        )}
        {row.meta && <div class="ad-row-meta">{row.meta}</div>}
        {row.note && <div class="ad-row-note">{row.note}</div>}
        {row.imageUrl && <img class="ad-row-img" src={row.imageUrl} alt="" loading="lazy" />}
        {href && (
          <a class="ad-row-link" href={href} target="_blank" rel="noopener noreferrer">
            {row.linkLabel ?? lang('Open full size', 'Fungua kwa ukubwa kamili')}
          </a>
        )}
      </div>
    </li>
  );
}
