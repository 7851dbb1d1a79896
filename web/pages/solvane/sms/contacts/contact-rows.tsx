/*
 * Draws the contacts as a table in which a long list has only the rows near the screen in the
 * page. useFirstRow follows scrolling and gives the first row to draw, ContactRows works out the
 * last, and spacer rows above and below stand in for the rest, so that the scrollbar keeps its
 * length. Ticks go to the shared selection, and clicks on a person or on the groups open dialogs
 * that are loaded on demand.
 */
import { useSignal } from '@preact/signals';
import { Plus } from 'lucide-preact';
import { useEffect, useMemo, useRef } from 'preact/hooks';
import { formatPhone } from '#contract/phone-number.ts';
import { type BulkContact, contactNumbers } from '#contract/solvane/bulk.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { groupsData } from '../bulk-data.ts';
import { birthdayText, BULK_WORDS, contactInitials, contactName } from '../words.ts';
import { select, selected } from './phonebook-state.ts';
import '../bulk-sms.css';

/**
 * In pixels. Rows, spacers and the scroll sum all rely on this one height, so a row that grew
 * taller would shift the list against the scrollbar.
 */
const ROW_HEIGHT = 52;
/**
 * Lists up to this length are drawn in full, without spacers.
 */
const DRAWN_WHOLE = 60;

/**
 * The dialog code is fetched at first use. Later calls get the same loaded module.
 */
export const contactDialogs = () => import('./contact-dialog.tsx');

function ContactRow({ contact }: { contact: BulkContact }) {
  const { id, optedOut, groupIds = [] } = contact;
  const isSelected = selected.value.has(id);
  const numbers = contactNumbers(contact).map(formatPhone);
  // Until the groups have loaded there are no chips. An id without a known group is passed over.
  const groups = (groupsData.data?.groups ?? []).filter((group) => groupIds.includes(group.id));
  // The rest is counted: with 5 groups the wide layout shows two names and +3, a phone one name
  // and +4.
  const chips = isPhoneLayout.value ? 1 : 2;
  return (
    <tr style={{ height: ROW_HEIGHT + 'px' }} class={classNames(isSelected && 'is-selected', optedOut && 'is-muted')}>
      <td>
        <input
          type="checkbox"
          aria-label={lang('select', 'chagua')}
          checked={isSelected}
          onChange={() => select([id], !isSelected)}
        />
      </td>
      <td>
        <button type="button" onClick={async () => (await forDialog(contactDialogs()))?.contactForm(contact)}>
          {!isPhoneLayout.value && <Avatar name={contactName(contact)} letters={contactInitials(contact)} />}
          <span class="phonebook-person">
            <strong>
              {contactName(contact)} {optedOut && <Badge tone="warning">{BULK_WORDS.optedOut()}</Badge>}
            </strong>
            <small class="muted" title={numbers.join('\n')}>
              {dotted(numbers[0], numbers.length > 1 && `+${numbers.length - 1}`, birthdayText(contact.birthday)) ||
                '—'}
            </small>
          </span>
        </button>
      </td>
      <td>
        <button
          type="button"
          title={BULK_WORDS.addToGroups()}
          onClick={async () => (await forDialog(contactDialogs()))?.groupMembership(contact)}
        >
          {groups.slice(0, chips).map(({ name }) => (
            <Badge key={name}>{name}</Badge>
          ))}
          {groups.length > chips && <Badge>{`+${groups.length - chips}`}</Badge>}
          {(groups.length === 0 || !isPhoneLayout.value) && <Plus size={16} aria-hidden="true" />}
        </button>
      </td>
    </tr>
  );
}

/** The first row to draw: a few above the screen, in steps of four, so that most scrolling redraws nothing. */
function useFirstRow(total: number) {
  const body = useRef<HTMLTableSectionElement>(null);
  const first = useSignal(0);
  useEffect(() => {
    function follow() {
      // The top of the body is negative once it has scrolled past the edge of the window. At -1040
      // pixels, 1040 / 52 = 20 rows have passed.
      const passed = Math.floor(-(body.current?.getBoundingClientRect().top ?? 0) / ROW_HEIGHT);
      // With 20 rows passed, 20 - 6 = 14 is rounded down to a multiple of four, which gives 12.
      // The signal keeps that value until 22 rows have passed, so the scroll events in between
      // cause no redraw. The limits keep it from going below 0 or beyond the list.
      first.value = total > DRAWN_WHOLE ? Math.floor(Math.max(0, Math.min(passed, total) - 6) / 4) * 4 : 0;
    }
    // Run once at the start as well, because a new total can change the first row without any
    // scrolling.
    follow();
    // Scroll events of an inner element do not bubble, but a capturing listener on the window
    // still hears them. Removal must name capture too, or the listener would stay.
    addEventListener('scroll', follow, { capture: true, passive: true });
    return () => removeEventListener('scroll', follow, { capture: true });
  }, [total]);
  return { body, first: first.value };
}

/**
 * Twelve rows left out above become one row of 12 * 52 = 624 pixels. A count of zero or less draws
 * nothing, which covers an end that lies beyond the list.
 */
const spacer = (key: string, rows: number) =>
  rows > 0 && (
    <tr key={key} aria-hidden="true" style={{ height: `${rows * ROW_HEIGHT}px` }}>
      <td colSpan={3} />
    </tr>
  );

export function ContactRows({ contacts }: { contacts: readonly BulkContact[] }) {
  const { body, first } = useFirstRow(contacts.length);
  // The first row lies at most nine above the screen, six plus up to three from rounding, so 18
  // extra rows leave about nine below it. A window 780 pixels high draws 15 + 18 = 33 rows.
  const end = contacts.length > DRAWN_WHOLE ? first + Math.ceil(innerHeight / ROW_HEIGHT) + 18 : contacts.length;
  // Looks at the whole page of contacts, not just the drawn rows, as does the box that selects
  // them. Remembered between renders because scrolling redraws often, and worked out again when
  // the selection is replaced.
  const areAllSelected = useMemo(() => contacts.every(({ id }) => selected.value.has(id)), [contacts, selected.value]);
  return (
    <table class="phonebook">
      <thead>
        <tr>
          <th>
            <input
              type="checkbox"
              aria-label={lang('Select all', 'Chagua zote')}
              checked={areAllSelected}
              onChange={() =>
                select(
                  contacts.map(({ id }) => id),
                  !areAllSelected,
                )
              }
            />
          </th>
          <th>{WORDS.name()}</th>
          <th>{BULK_WORDS.groups()}</th>
        </tr>
      </thead>
      <tbody ref={body}>
        {spacer('before', first)}
        {contacts.slice(first, end).map((contact) => (
          <ContactRow key={contact.id} contact={contact} />
        ))}
        {spacer('after', contacts.length - end)}
      </tbody>
    </table>
  );
}
