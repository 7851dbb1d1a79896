/*
 * Opens a dialog that prepares an event report as message text, to be copied or sent on through
 * WhatsApp. The choices form the query of one report request, so changing a choice that belongs to
 * the query asks for new text. A long report also comes in parts, and the pager picks which part
 * is previewed, copied or shared. The purpose alters emphasis and focus only: both actions are
 * offered in either case.
 */
import { ChevronLeft, ChevronRight, Copy, MessageCircle } from 'lucide-preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import { guestLanguage, lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { eventData, withWorkspace } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import { audiences, EVENT_WORDS, groupOptions } from '../words.ts';
import { copyMessage } from './copy-message.ts';

/**
 * Serves both as the style sent to the server and as the test for showing the list options, so the
 * option below uses this constant as its key.
 */
const LIST_STYLE = 'orodha';
/**
 * Shared by the button and the effect that finds it in the document to focus it. It must stay
 * unique on the page.
 */
const COPY_BUTTON = 'shCopy';

const styles = vocabulary<string>({
  muhtasari: ['Summary', 'Muhtasari'],
  [LIST_STYLE]: ['List of contributions', 'Orodha ya michango'],
  kumbusho: ['Reminder', 'Kumbusho'],
  shukrani: ['Thanks', 'Shukrani'],
});

const lineFormats = vocabulary<string>({
  full: ['Paid / pledged', 'Alicholipa / ahadi'],
  paid: ['Paid only', 'Alicholipa tu'],
  balance: ['Balance', 'Salio'],
  names: ['Names only', 'Majina tu'],
});

type Purpose = 'share' | 'copy';

/**
 * Places count from zero while the label counts from one: place 0 of 3 reads "Part 1/3" with
 * Previous disabled, and place 2 reads "Part 3/3" with Next disabled. The caller keeps the place,
 * and the disabled ends hold it in range.
 */
function PartPager({ place, count, onPlace }: { place: number; count: number; onPlace: (place: number) => void }) {
  return (
    <Row justify="center">
      <IconButton
        icon={ChevronLeft}
        label={lang('Previous', 'Iliyotangulia')}
        disabled={place === 0}
        onClick={() => onPlace(place - 1)}
      />
      {`${lang('Part', 'Sehemu')} ${place + 1}/${count}`}
      <IconButton
        icon={ChevronRight}
        label={lang('Next', 'Inayofuata')}
        disabled={place === count - 1}
        onClick={() => onPlace(place + 1)}
      />
    </Row>
  );
}

function ShareReport({ workspace: { event, params }, purpose }: InEvent & { purpose: Purpose }) {
  const [choices, setChoices] = useState({ group: 'all', style: '', filter: 'all', lineFormat: 'full', place: 0 });
  // A change returns to the first part, since the new report may have fewer parts. The reset
  // stands before the changes, so the pager can still set its own place: at place 2, choosing a
  // group gives place 0, while choosing place 1 gives 1.
  const choose = (changes: Partial<typeof choices>) => setChoices({ ...choices, place: 0, ...changes });
  const preview = useRef<HTMLPreElement>(null);

  // Until a type is chosen, one group's report is its list.
  const style = choices.style || (choices.group === 'all' ? 'muhtasari' : LIST_STYLE);
  // The audience and line format matter just for a list. For other styles they are left out of the
  // query and their fields are hidden, but the choices are kept and return when the list is chosen
  // again.
  const isList = style === LIST_STYLE;
  // The query is rebuilt at each render from the choices and the guest language, which is separate
  // from the language of the dialog's own labels. An audience of "all" is sent as no filter. The
  // place is not part of the query, so paging needs no new request.
  const report = eventData.useResource('GET /solvane/events/:eventId/reports/whatsapp-text', {
    params,
    query: {
      locale: guestLanguage.value,
      style,
      guestGroup: choices.group,
      filter: isList && choices.filter !== 'all' ? choices.filter : undefined,
      lineFormat: isList ? choices.lineFormat : undefined,
    },
  });
  // The defaults hold until data arrives, so the footer and the pager can be drawn during loading.
  const { text = '', parts = [] } = report.data ?? {};
  // A report without parts, or a place beyond them, falls back to the whole text. With parts A and
  // B, place 1 shows B; with no parts, place 0 shows the full text.
  const shown = parts[choices.place] ?? text;

  // When the dialog was opened for copying, the copy button takes focus once the text has arrived,
  // so that Enter copies at once. Waiting for the data keeps focus off the button while there is
  // nothing to copy.
  useEffect(() => {
    if (purpose === 'copy' && report.data) document.getElementById(COPY_BUTTON)?.focus();
  }, [report.data]);

  // The button for copying everything appears when there is more than one part, because otherwise
  // it would do the same as Copy. Copy stays enabled on empty text, as copyMessage answers that
  // with a toast, whereas the WhatsApp button is disabled. The text is encoded so that line breaks
  // and characters such as & survive in the link.
  const footer = (
    <>
      {parts.length > 1 && (
        <Button onClick={() => copyMessage(text, preview.current)}>{lang('Copy all', 'Nakili zote')}</Button>
      )}
      <Button
        id={COPY_BUTTON}
        variant={purpose === 'copy' ? 'primary' : 'secondary'}
        icon={Copy}
        onClick={() => copyMessage(shown, preview.current)}
      >
        {lang('Copy', 'Nakili')}
      </Button>
      <Button
        variant={purpose === 'share' ? 'primary' : 'secondary'}
        icon={MessageCircle}
        disabled={!shown}
        onClick={() => openExternal(`https://wa.me/?text=${encodeURIComponent(shown)}`)}
      >
        WhatsApp
      </Button>
    </>
  );

  return (
    <Dialog title={EVENT_WORDS.sendReport()} footer={footer}>
      <Stack>
        <FormGrid>
          <SelectField
            id="shStyle"
            label={lang('Message type', 'Aina ya ujumbe')}
            options={styles.options()}
            value={style}
            onChange={(chosen) => choose({ style: chosen })}
          />
          <SelectField
            label={EVENT_WORDS.group()}
            options={[{ value: 'all', label: EVENT_WORDS.allGroups() }, ...groupOptions(event)]}
            value={choices.group}
            onChange={(group) => choose({ group })}
          />
          {isList && (
            <>
              <SelectField
                label={lang('Who is listed', 'Wanaoorodheshwa')}
                options={audiences.options()}
                value={choices.filter}
                onChange={(filter) => choose({ filter })}
              />
              <SelectField
                label={lang('Each line shows', 'Kila mstari uonyeshe')}
                options={lineFormats.options()}
                value={choices.lineFormat}
                onChange={(lineFormat) => choose({ lineFormat })}
              />
            </>
          )}
        </FormGrid>
        <Loaded resource={report} loading={<p class="message-box">{lang('Preparing…', 'Inaandaa…')}</p>}>
          {() => (
            <pre ref={preview} class="message-box" tabIndex={0}>
              {shown || lang('(empty)', '(tupu)')}
            </pre>
          )}
        </Loaded>
        {parts.length > 1 && (
          <PartPager place={choices.place} count={parts.length} onPlace={(place) => choose({ place })} />
        )}
      </Stack>
    </Dialog>
  );
}

/**
 * The workspace is supplied by withWorkspace, so callers pass only the purpose.
 */
export const showShareReport = withWorkspace((workspace, purpose: Purpose) =>
  openDialog(() => <ShareReport workspace={workspace} purpose={purpose} />),
);
