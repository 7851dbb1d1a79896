/*
 * Shows one entrance card and lets it be edited, sent, copied as a link or opened as a PDF. Guest
 * cards and family cards share the view, but go to different endpoints and have different forms.
 * Both edit forms first read the stored card again and start from that, not from the card in the
 * list. From the view, editing and sending replace the dialog, while copying and the PDF leave it
 * open. Requests that change or send something wrap their body in signed().
 */
import { Download } from 'lucide-preact';
import { formatPhone, typedPhone } from '#contract/phone-number.ts';
import type { Card, CardChannel, FamilySide } from '#contract/solvane/card.ts';
import { dotted } from '#core/dotted.ts';
import { guestLanguage, lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText, mapResult, type Result } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { CardFace, cardTypeLook } from '#features/event-cards/card-face.tsx';
import { Button } from '#ui/actions/button.tsx';
import { writeClipboard } from '#ui/actions/copy-text.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CheckboxGroupField, RadioField } from '#ui/form/choice-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxPrompt } from '#ui/overlay/questions.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { eventData, signed, type Workspace } from '../event-data.ts';
import { EVENT_WORDS } from '../words.ts';
import { cardRefusals, openPdf } from './card-data.ts';
import { sendOutcomeText } from './card-wording.ts';

export const BOTH_CHANNELS: CardChannel[] = ['whatsapp', 'sms'];

const channelNames = vocabulary({
  whatsapp: ['WhatsApp — the card (PDF)', 'WhatsApp — kadi (PDF)'],
  sms: [
    'SMS — card number + link (for those without WhatsApp)',
    'SMS — namba ya kadi + kiungo (kwa wasio na WhatsApp)',
  ],
});

/**
 * These are the values of typeChoice, what a person has chosen. The type that a card ends up with
 * is card.type, which may be empty under "auto" while too little is paid.
 */
const typeChoices = vocabulary({
  auto: ['By what is paid', 'Kulingana na malipo'],
  single: ['Single', 'Single'],
  double: ['Double', 'Double'],
  none: ['No card', 'Hana kadi'],
});

const sides = vocabulary({
  bibi: ['Bride’s family', 'Familia ya Bibi harusi'],
  bwana: ['Groom’s family', 'Familia ya Bwana harusi'],
  other: ['Another family', 'Familia nyingine'],
});

/**
 * Functions and not constants, so that the language is looked up when the word is drawn.
 */
const secondPerson = () => lang('Second person', 'Mtu wa pili');
const holderWord = () => lang('Holder', 'Mshika kadi');
const familyCardWord = () => lang('Family card', 'Kadi ya familia');

export function ChannelsField({ field }: { field: Field<CardChannel[]> }) {
  return (
    <CheckboxGroupField
      field={field}
      label={lang('Send by', 'Tuma kwa')}
      layout="column"
      options={channelNames.options()}
      required={lang('Pick at least one channel', 'Chagua njia moja angalau')}
      wide
    />
  );
}

/**
 * A family card is named in the path, a guest's card in the body. Both ask for the guests'
 * language, since the PDF is for the card holder and not for the person at the screen.
 */
export function openCardPdf({ params }: Workspace, { guestId, kind }: Card): Promise<void> {
  const locale = guestLanguage.value;
  return openPdf(
    kind === 'family'
      ? eventData.call('POST /solvane/events/:eventId/cards/family/:guestId/pdf', {
          params: { ...params, guestId },
          body: signed({ locale }),
        })
      : eventData.call('POST /solvane/events/:eventId/cards/pdf', { params, body: signed({ guestId, locale }) }),
  );
}

/** Where the clipboard cannot be written, the link is shown in a box to copy it from. */
export async function copyCardLink(link: string): Promise<void> {
  if (await writeClipboard(link)) toast(lang('Copied', 'Imenakiliwa'));
  else await vxPrompt(lang('Copy this link', 'Nakili kiungo hiki'), link);
}

/**
 * Sends one card by the ticked channels, both of them to begin with. The form has no success text
 * of its own, because a reply may still carry a failed sending: sendOutcomeText reads the outcome
 * and decides between a success and an error toast.
 */
export async function showCardSend({ params }: Workspace, card: Card): Promise<void> {
  const outcome = await openFormDialog({
    title: dotted(lang('Send card', 'Tuma kadi'), card.displayName),
    submitLabel: lang('Send now', 'Tuma sasa'),
    initial: { channels: BOTH_CHANNELS },
    submit: ({ channels }) =>
      eventData.call('POST /solvane/events/:eventId/cards/send', {
        params,
        body: signed({ guestId: card.guestId, channels }),
        sends: true,
      }),
    // The second person is shown for a double card with a second phone. An empty name falls back
    // to "Second person", so the number does not stand there alone.
    body: ({ fields }) => (
      <>
        <div class="is-wide">
          <p>
            <strong>{card.displayName}</strong>
            {card.phone && ` · ${formatPhone(card.phone)}`}
          </p>
          {card.type === 'double' && card.companionPhone && (
            <p>{`+ ${card.companionName || secondPerson()} · ${formatPhone(card.companionPhone)}`}</p>
          )}
        </div>
        <ChannelsField field={fields.channels} />
      </>
    ),
  });
  // No outcome means that the form was closed without sending, so there is nothing to tell.
  if (!outcome) return;
  const { text, hasFailed } = sendOutcomeText(outcome);
  toast(text, hasFailed ? 'error' : 'success');
}

/**
 * Asks with cache 'reload', since an edit must start from what is stored. The failure is returned
 * and not shown, which leaves it to each caller: storedCard makes a toast of it, the edit forms
 * hand this reader to editedRecord.
 */
async function readCard({ params }: Workspace, guestId: string): Promise<Result<Card>> {
  const reply = await eventData.call('GET /solvane/events/:eventId/cards/guest/:guestId', {
    params: { ...params, guestId },
    cache: 'reload',
  });
  return mapResult(reply, ({ card }) => card);
}

/** The card as it is stored now: the list may be older than a colleague's numbering. */
async function storedCard(workspace: Workspace, guestId: string): Promise<Card | undefined> {
  const reply = await readCard(workspace, guestId);
  if (!reply.ok) toast(failureText(reply), 'error');
  // Undefined tells the caller to stop; the reason has been shown by then.
  return reply.ok ? reply.data : undefined;
}

/**
 * Turns a card into the fields of the form. It serves both for the first values and for a later
 * reading of the record, so the two have the same shape and can be compared. The default null for
 * shortNo stands for an empty number field.
 */
function cardValues({ typeChoice = 'auto', shortNo = null, companionName = '', companionPhone = '' }: Card) {
  return { typeChoice, shortNo, companionName, companionPhone: typedPhone(companionPhone) };
}

/**
 * Without a card these are the values of a new one: for 'bibi' the name of that family, 20 persons
 * and the side 'bibi'. With a card its own values win, its side included.
 */
function familyValues(side: FamilySide, card?: Card) {
  // Another family has no name to suggest. The empty text leaves the required name field for the
  // user to fill.
  const displayName = card?.displayName ?? (side === 'other' ? '' : sides.label(side));
  const { persons = 20, holderName = '', phone = '', notes = '' } = card ?? {};
  return { displayName, persons, holderName, phone: typedPhone(phone), notes, side: card?.side ?? side };
}

/**
 * Edits a guest's card. Of the card passed in, the guestId alone is used; the rest is read anew
 * before the form opens.
 */
export async function showCardEdit(workspace: Workspace, { guestId }: Card): Promise<void> {
  const card = await forDialog(storedCard(workspace, guestId));
  if (!card) return;
  const { params } = workspace;
  // Not awaited: the returned promise settles once the form is asked for, not when it is closed.
  void openFormDialog({
    title: dotted(WORDS.edit(), card.displayName),
    initial: cardValues(card),
    record: editedRecord(() => readCard(workspace, guestId), 'guestId', card, cardValues),
    submit: (edit) =>
      eventData.call('PUT /solvane/events/:eventId/cards/guest/:guestId', {
        params: { ...params, guestId },
        body: signed(edit),
      }),
    success: EVENT_WORDS.saved(),
    failure: cardRefusals(),
    body: ({ fields }) => (
      <>
        <RadioField field={fields.typeChoice} label={WORDS.type()} options={typeChoices.options()} wide />
        <TextField field={fields.companionName} label={secondPerson()} />
        <TextField field={fields.companionPhone} label={lang('Phone 2', 'Simu 2')} type="tel" />
        <NumberField
          field={fields.shortNo}
          label={lang('Easy number (No)', 'Namba rahisi (No)')}
          nullable
          whole
          ungrouped
          min={1}
          max={9999}
        />
      </>
    ),
  });
}

/**
 * Makes a new family card, or edits the one in listed. The two share the form, and the presence of
 * card decides about the request: PUT with the stored guestId, or POST for a new one.
 */
export async function showFamilyCardEdit(workspace: Workspace, side: FamilySide, listed?: Card): Promise<void> {
  const card = listed && (await forDialog(storedCard(workspace, listed.guestId)));
  // A card was to be edited but could not be read. Going on would open an empty form whose saving
  // makes a second card for the family.
  if (listed && !card) return;
  const { params } = workspace;
  void openFormDialog({
    title: familyCardWord(),
    initial: familyValues(side, card),
    record: editedRecord(
      (guestId) => readCard(workspace, guestId),
      'guestId',
      card,
      (stored) => familyValues(side, stored),
    ),
    submit: (input) =>
      card
        ? eventData.call('PUT /solvane/events/:eventId/cards/family/:guestId', {
            params: { ...params, guestId: card.guestId },
            body: signed(input),
          })
        : eventData.call('POST /solvane/events/:eventId/cards/family', { params, body: signed(input) }),
    success: EVENT_WORDS.saved(),
    failure: cardRefusals(),
    body: ({ fields }) => (
      <>
        <TextField field={fields.displayName} label={WORDS.name()} required />
        <NumberField
          field={fields.persons}
          label={lang('People allowed', 'Idadi ya watu')}
          whole
          min={1}
          max={2000}
          required
        />
        <TextField field={fields.holderName} label={holderWord()} />
        <TextField field={fields.phone} label={WORDS.phone()} type="tel" />
        <RadioField field={fields.side} label={lang('Side', 'Upande')} options={sides.options()} wide />
        <TextAreaField field={fields.notes} label={WORDS.notes()} rows={2} wide />
      </>
    ),
  });
}

/**
 * The view of one card, drawn from the card it is given without asking the server again. Kind
 * decides about the facts and the edit button, type about sending and the warning.
 */
function CardView({ workspace, card, close }: { workspace: Workspace; card: Card; close: () => void }) {
  const isFamily = card.kind === 'family';
  const { label, tone } = cardTypeLook(card);
  // Closes this view before the next dialog opens, so the two do not lie on top of each other and
  // the view does not stay behind with values from before an edit.
  const instead = (open: () => unknown) => () => {
    close();
    open();
  };
  // Sending is offered once the card has a type, as a card without one admits nobody. Edit is here
  // for family cards; a guest's card is edited through showCardEdit, which this view does not
  // open.
  const footer = (
    <>
      <Button onClick={() => copyCardLink(card.link)}>{lang('Copy link', 'Nakili kiungo')}</Button>
      {isFamily && (
        <Button onClick={instead(() => showFamilyCardEdit(workspace, card.side ?? 'other', card))}>
          {WORDS.edit()}
        </Button>
      )}
      <Button icon={Download} variant={isFamily ? 'primary' : 'secondary'} onClick={() => openCardPdf(workspace, card)}>
        PDF
      </Button>
      {card.type && (
        <Button variant="primary" onClick={instead(() => showCardSend(workspace, card))}>
          {WORDS.send()}
        </Button>
      )}
    </>
  );
  // A family card counts people at the door: with 20 persons and no admitted count it reads 0/20.
  // A guest's card shows the payment instead, and the second phone for a double card that has one.
  // Otherwise that last entry is false and not a fact.
  const ownFacts = isFamily
    ? [
        { label: lang('Inside', 'Wameingia'), value: <strong>{`${card.admitted ?? 0}/${card.persons}`}</strong> },
        { label: holderWord(), value: dotted(card.holderName, formatPhone(card.phone)) },
      ]
    : [
        { label: lang('Paid', 'Amelipa'), value: formatMoney(card.amountPaidTzs ?? 0) },
        { label: WORDS.phone(), value: formatPhone(card.phone) },
        card.type === 'double' &&
          Boolean(card.companionPhone) && { label: lang('Phone 2', 'Simu 2'), value: formatPhone(card.companionPhone) },
      ];
  // False once the card has a type. A family card shows its notes in this place, so the warning
  // about payments is for guests' cards.
  const hint = !card.type && (
    <Notice tone="warning">
      {lang(
        'This card admits nobody yet: the payment has not reached the Single amount. You can set it by hand under Edit.',
        'Kadi hii bado haimruhusu mtu: malipo hayajafikia kiwango cha Single. Unaweza kuiweka kwa mkono kwenye Hariri.',
      )}
    </Notice>
  );
  return (
    <Dialog title={isFamily ? familyCardWord() : lang('Entrance card', 'Kadi ya kuingia')} footer={footer}>
      <CardFace
        card={card}
        facts={[
          { label: WORDS.type(), value: <Badge tone={tone}>{label}</Badge> },
          ...ownFacts,
          {
            label: lang('Event', 'Tukio'),
            value: dotted(card.eventTitle, card.eventDate && formatCalendarDate(card.eventDate)),
          },
          { label: EVENT_WORDS.venue(), value: card.venue },
        ]}
      >
        {isFamily ? card.notes : hint}
      </CardFace>
    </Dialog>
  );
}

export function showCard(workspace: Workspace, card: Card): void {
  void openDialog((close) => <CardView workspace={workspace} card={card} close={close} />);
}

/**
 * For places that know the guest but have no card at hand: reads the card, then goes on as
 * showCard does.
 */
export async function showCardView(workspace: Workspace, guestId: string): Promise<void> {
  const params = { ...workspace.params, guestId };
  const reply = await forDialog(eventData.call('GET /solvane/events/:eventId/cards/guest/:guestId', { params }));
  // No reply at all ends quietly. A refused request does give a reply, and its text is shown
  // below.
  if (!reply) return;
  if (reply.ok) showCard(workspace, reply.data.card);
  else toast(failureText(reply), 'error');
}
