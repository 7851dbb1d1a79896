/*
 * Hands out the list of card holders as a PDF, a spreadsheet, a shared link or a WhatsApp message.
 * The dialog holds the chosen type, the typed numbers and the numbers picked from committees; the
 * list of recipients is worked out from them on each drawing. For the PDF and the link, the server
 * first makes the list, and its reply goes on to savePdf or shareLink. The requests in the dialog
 * run through withReply, so that a failure is told in one way.
 */
import { useSignal } from '@preact/signals';
import { FileText, MessageCircle, Share2, Sheet } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { CSV_MEDIA_TYPE, writeCsv } from '#contract/files/csv.ts';
import { formatPhone, normalizePhone } from '#contract/phone-number.ts';
import type { CardList } from '#contract/solvane/card.ts';
import { dotted } from '#core/dotted.ts';
import { guestLanguage, lang, language } from '#core/language.ts';
import { type Failure, failureText, type Result } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { Button } from '#ui/actions/button.tsx';
import { writeClipboard } from '#ui/actions/copy-text.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { committeeData, eventData, signed, type Workspace } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import { canWriteWorkbooks, deliverFile, deliverWorkbook } from '../sharing/deliver-file.ts';

/**
 * A failure that carries a phone is about that one number. Naming it helps where several were
 * typed; other failures have their general text.
 */
function tellFailure(failure: Failure): void {
  const { phone } = failure.data;
  toast(
    typeof phone === 'string' ? lang('Not a valid number: ', 'Namba si sahihi: ') + phone : failureText(failure),
    'error',
  );
}

/**
 * Runs the next step with the data of a good reply and waits for it. A failure is shown here and
 * not passed on, so the caller cannot tell the two endings apart.
 */
async function withReply<Data>(asked: Promise<Result<Data>>, use: (data: Data) => unknown): Promise<void> {
  const reply = await asked;
  if (reply.ok) await use(reply.data);
  else tellFailure(reply);
}

/**
 * Writes holders first and families below them in the same six columns. A family has its label in
 * the name column, its holder in the phone column, and "FAMILY · 20" for 20 persons as its card.
 * The cells of each row must keep the order of the headings.
 */
async function saveExcel({ title, subtitle = '', rows, families = [] }: CardList, type: string): Promise<void> {
  const table = [
    [
      'No',
      lang('Full name', 'Jina kamili'),
      lang('Card', 'Kadi'),
      lang('Phone', 'Simu'),
      lang('Second person (Double)', 'Mtu wa pili (Double)'),
      lang('Card number', 'Namba ya kadi'),
    ],
    ...rows.map((row) => [
      row.shortNo,
      row.fullName,
      row.type === 'double' ? 'DOUBLE' : 'SINGLE',
      row.phone,
      row.companion,
      row.cardNumber,
    ]),
    ...families.map((row) => [
      '',
      row.label,
      lang('FAMILY · ', 'FAMILIA · watu ') + row.persons,
      row.holder,
      '',
      row.cardNumber,
    ]),
  ];
  // The type is part of the name unless all are listed: "card-holders-double-" and the day, but
  // "card-holders-" and the day for 'all', whose false is filtered out.
  const name = [lang('card-holders', 'orodha-ya-wenye-kadi'), type !== 'all' && type, today()]
    .filter(Boolean)
    .join('-');
  const saved = `${lang('List Excel saved', 'Excel ya orodha imehifadhiwa')} (${rows.length})`;
  // The title, the subtitle and an empty row stand above the table in the workbook. The CSV is
  // written from the table alone, so its first line is the headings. There is one width for each
  // of the six columns.
  const sheet = {
    name: lang('Card holders', 'Wenye kadi'),
    rows: [[title], [subtitle], [], ...table],
    columnWidths: [6, 34, 18, 16, 30, 16],
  };
  // Where workbooks cannot be written, the same table is delivered as CSV under the same name.
  if (await canWriteWorkbooks()) await deliverWorkbook(`${name}.xlsx`, [sheet], saved);
  else await deliverFile(new Blob([writeCsv(table)], { type: CSV_MEDIA_TYPE }), `${name}.csv`, saved);
}

/**
 * The reply to the list request names a stored file, which is fetched here in a second request.
 * That has its own withReply, so a failure at this step is told as well.
 */
function savePdf({ mediaId, fileName, count }: { mediaId: string; fileName: string; count: number }): Promise<void> {
  return withReply(
    eventData.call('GET /solvane/public/card-media/:mediaId', { params: { mediaId }, bare: true, as: 'file' }),
    (file) => deliverFile(file, fileName, `${lang('List PDF saved', 'PDF ya orodha imehifadhiwa')} (${count})`),
  );
}

/**
 * Shares the address of the PDF and not the file. Title, count and link make one message, encoded
 * because it has spaces and a line break.
 */
async function shareLink({
  title,
  count,
  downloadUrl,
}: {
  title: string;
  count: number;
  downloadUrl: string;
}): Promise<void> {
  const message = `${title} (${count})\n${downloadUrl}`;
  const chat = openAnsweredPage(`https://wa.me/?text=${encodeURIComponent(message)}`);
  // With the answer 'offered', the message is also put on the clipboard, so that it can be pasted
  // by hand. The toast waits for the writing to succeed, as it says that the link is copied.
  if (chat === 'offered' && (await writeClipboard(message)))
    toast(lang('Link copied — paste it in WhatsApp.', 'Kiungo kimenakiliwa — kibandike kwenye WhatsApp.'));
}

/**
 * The picked numbers belong to the dialog and come in from there; which committees are open is
 * this component's own state. A click on a committee changes both.
 */
function CommitteePicker({ picked, onChange }: { picked: string[]; onChange: (phones: string[]) => void }) {
  const opened = useSignal<string[]>([]);
  return (
    <Loaded resource={committeeData}>
      {({ committees, members }) => {
        // Members without a phone cannot be sent to. They are left out of the choices and of the
        // count on the button.
        const reachable = (id: string) => members.filter(({ committeeId, phone }) => committeeId === id && phone);
        function toggle(id: string) {
          const phones = reachable(id).map(({ phone }) => phone);
          const wasOpen = opened.value.includes(id);
          opened.value = wasOpen ? opened.value.filter((other) => other !== id) : [...opened.value, id];
          // Opening a committee ticks all its numbers, closing it takes them out. The Set keeps a
          // member of two committees from being added twice: numbers 1 and 2, then 2 and 3, make
          // 1, 2 and 3.
          onChange(wasOpen ? picked.filter((phone) => !phones.includes(phone)) : [...new Set([...picked, ...phones])]);
        }
        return (
          <>
            <Row>
              {committees.length === 0 && <p class="muted">{lang('No committees yet.', 'Hakuna kamati bado.')}</p>}
              {committees.map(({ id, name }) => (
                <Button
                  key={id}
                  size="small"
                  variant={opened.value.includes(id) ? 'primary' : 'secondary'}
                  aria-pressed={opened.value.includes(id)}
                  onClick={() => toggle(id)}
                >{`${name} (${reachable(id).length})`}</Button>
              ))}
            </Row>
            {committees
              .filter(({ id }) => opened.value.includes(id))
              .map(({ id, name }) => {
                const options = reachable(id).map(({ phone, fullName }) => ({
                  value: phone,
                  label: dotted(fullName, formatPhone(phone)),
                }));
                // Picked numbers that this committee does not offer. They are put back with the
                // new ticks, since the ticks of one group say nothing about the others.
                const elsewhere = picked.filter((phone) => !options.some(({ value }) => value === phone));
                return (
                  <CheckboxGroupField
                    key={id}
                    label={name}
                    layout="column"
                    options={options}
                    value={picked}
                    onChange={(ticked) => onChange([...new Set([...elsewhere, ...ticked])])}
                    hint={options.length === 0 && lang('No member with a phone.', 'Hakuna mwanakamati mwenye simu.')}
                  />
                );
              })}
          </>
        );
      }}
    </Loaded>
  );
}

/**
 * Each way out takes the type chosen at the top. The numbers below matter for sending on WhatsApp
 * alone.
 */
function CardListDialog({ workspace: { params }, close }: InEvent & { close: () => void }) {
  const [type, typed, picked] = [useSignal('all'), useSignal(''), useSignal<string[]>([])];
  // The PDF is made in the guests' language. The Excel request passes language.value instead,
  // since saveExcel adds headings from lang() to those rows.
  const choice = { type: type.value, locale: guestLanguage.value };
  const listed = [...picked.value, ...typed.value.split(/[,;]/)];
  // Numbers are normalised before they are compared, so a typed 0754112233 and a picked
  // 255754112233 are one recipient. What cannot be normalised stays as typed, so that the server
  // can refuse it by name. Empty pieces, as after a last comma, fall out.
  const phones = [...new Set(listed.map((phone) => normalizePhone(phone) || phone.trim()))].filter(Boolean);
  const listPdf = () =>
    eventData.call('POST /solvane/events/:eventId/cards/list-pdf', { params, body: signed(choice) });

  // Works with the phones of the drawing in which the button was clicked, so the total in the
  // message is the number that was asked for, even when the field is changed during the sending.
  async function sendOnWhatsApp() {
    if (phones.length === 0)
      return toast(
        lang('Type a WhatsApp number or pick a committee.', 'Andika namba ya WhatsApp au chagua kamati.'),
        'error',
      );
    return withReply(
      saveOnce(() =>
        eventData.call('POST /solvane/events/:eventId/cards/list-pdf/whatsapp', {
          params,
          body: signed({ ...choice, phones }),
          sends: true,
        }),
      ),
      ({ sent, results = [] }) => {
        // Lists the numbers whose result is not ok. A reply without results gives an empty text,
        // which counts as no failure.
        const failed = results
          .filter(({ ok }) => !ok)
          .map(({ phone }) => formatPhone(phone))
          .join(', ');
        const told = lang(
          `PDF sent on WhatsApp: ${sent} of ${phones.length}`,
          `PDF imetumwa WhatsApp: ${sent} kati ya ${phones.length}`,
        );
        toast(dotted(told, failed && lang('failed: ', 'imeshindikana: ') + failed), failed ? 'error' : 'success');
        // The dialog stays open when a number failed, with the choice and the numbers as they
        // were.
        if (!failed) close();
      },
    );
  }

  const title = lang('Card list', 'Orodha ya kadi');
  // The count is taken after doubles and empty pieces are gone, so it shows how many numbers will
  // be asked for.
  const send = (
    <Button
      id="clWa"
      variant="primary"
      icon={MessageCircle}
      onClick={sendOnWhatsApp}
    >{`${lang('Send on WhatsApp', 'Tuma WhatsApp')} (${phones.length})`}</Button>
  );
  return (
    <Dialog title={title} footer={send}>
      <Stack>
        <Segmented
          label={title}
          value={type.value}
          onChange={(chosen) => (type.value = chosen)}
          options={[
            { value: 'all', label: lang('All', 'Wote') },
            { value: 'double', label: 'Double' },
            { value: 'single', label: 'Single' },
          ]}
        />
        <Row>
          <Button id="clPdf" icon={FileText} onClick={() => withReply(listPdf(), savePdf)}>
            PDF
          </Button>
          <Button
            id="clXlsx"
            icon={Sheet}
            onClick={() =>
              withReply(
                eventData.call('GET /solvane/events/:eventId/cards/list', {
                  params,
                  query: { type: type.value, locale: language.value },
                }),
                (list) => saveExcel(list, type.value),
              )
            }
          >
            Excel
          </Button>
          <Button id="clShare" icon={Share2} onClick={() => withReply(listPdf(), shareLink)}>
            {lang('Share a link', 'Sambaza kiungo')}
          </Button>
        </Row>
        <TextField
          label={lang('WhatsApp numbers', 'Namba za WhatsApp')}
          hint={lang(
            'Put a comma between numbers, or pick a committee.',
            'Tenganisha namba kwa koma, au chagua kamati.',
          )}
          type="tel"
          value={typed.value}
          onChange={(text) => (typed.value = text)}
        />
        <CommitteePicker picked={picked.value} onChange={(chosen) => (picked.value = chosen)} />
      </Stack>
    </Dialog>
  );
}

/**
 * Each opening starts afresh with all types and no numbers, since the choices live in the dialog.
 */
export function showCardList(workspace: Workspace): void {
  void openDialog((close) => <CardListDialog workspace={workspace} close={close} />);
}
