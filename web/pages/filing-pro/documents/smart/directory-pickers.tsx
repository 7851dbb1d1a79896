/*
 * Draws the search boxes that fill a smart draft with a recipient, a witness, signatories or
 * attendees. DirectoryPicker holds the shared behaviour: it searches, offers an add row, and shows
 * the picked names as badges. The pickers around it supply the search and write the choice into
 * the draft's signals, from which the badges are drawn again. Choosing a saved entry also sends a
 * touch request, whose answer is not awaited.
 */
import type { Signal } from '@preact/signals';
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks';
import type { Recipient, SignatureEntry } from '#contract/filing-pro/business-document.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { Badge } from '#ui/display/badge.tsx';
import { FieldFrame } from '#ui/form/field-frame.tsx';
import { Combobox } from '#ui/form/options/combobox.tsx';
import { matchOptions, type Option } from '#ui/form/options/options.ts';
import { usePickerText } from '#ui/form/options/picker-text.ts';
import { useOptionSource } from '#ui/form/options/use-option-source.ts';
import { useControl } from '#ui/form/use-control.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { filingData } from '../../filings/filing-data.ts';
import { teamPeople, withSignature } from '../signatures.ts';
import { openRecipientForm, openSignatoryForm, openWitnessForm } from './directory-forms.tsx';
import type { PickedSigner } from './kept-signers.ts';
import type { SmartDraft } from './smart-state.ts';

type Kind = 'recipient' | 'signatory' | 'witness' | 'attendee';
/**
 * The action travels with the option, so the shared box can run a choice without knowing its kind.
 * The row that says nothing is saved has no action.
 */
type Choice = Option & { pick?: () => unknown };

function wordsOf(kind: Kind) {
  const [label, plural, swahili, pluralSw] = {
    recipient: [lang('Recipient', 'Mpokeaji'), 'recipients', 'mpokeaji', 'wapokeaji'],
    signatory: [lang('Signatories', 'Wasaini'), 'signatories', 'msaini', 'wasaini'],
    witness: [lang('Witness', 'Shahidi'), 'witnesses', 'shahidi', 'mashahidi'],
    attendee: [lang('Directors present', 'Wakurugenzi waliohudhuria'), 'attendees', 'mhudhuriaji', 'wahudhuriaji'],
  }[kind];
  return {
    label,
    placeholder: lang(`Search saved ${kind === 'attendee' ? 'people' : plural}…`, `Tafuta ${pluralSw}…`),
    saved: lang(`Saved ${plural}`, 'Waliohifadhiwa'),
    none: lang(`No saved ${plural} yet`, `Bado hakuna ${pluralSw} waliohifadhiwa`),
    add: lang(`+ Add new ${kind}`, `+ Ongeza ${swahili} mpya`),
  };
}

interface DirectoryPickerProps {
  kind: Kind;
  find: (text: string) => Promise<Result<Choice[]>>;
  onAdd: () => unknown;
  /**
   * The names must stand in the order of the caller's own list, because onRemove gets a position
   * in it and not a name.
   */
  picked: string[];
  onRemove: (index: number) => void;
  draft: SmartDraft;
  /** Also draws the person's attention to the box. */
  error?: string | false;
}

function DirectoryPicker({ kind, find, onAdd, picked, onRemove, draft, error }: DirectoryPickerProps) {
  const words = wordsOf(kind);
  const inputRef = useRef<HTMLInputElement>(null);
  const props = {
    label: words.label,
    placeholder: words.placeholder,
    loadingText: lang('Searching…', 'Inatafuta…'),
    error,
    inputRef,
    limit: Infinity,
  };
  const entry = usePickerText();
  // The box itself has no value: picks live in the draft, so both value and text stay empty, and
  // the only problem to report is text typed without choosing.
  const control = useControl(
    { ...props, value: '' },
    { problem: entry.problem, showProblem: true, isTyping: entry.isUndecided },
  );
  const source = useOptionSource<Choice>({
    // A search without matches shows a disabled row that says so. The add row follows in either
    // case, so a new entry can be made even when others were found.
    search: async (text) =>
      mapResult(await find(text), (found) => [
        ...(found.length > 0 ? found : [{ value: 'none', label: words.none, disabled: true }]),
        { value: 'new', label: words.add, pick: onAdd },
      ]),
  });
  // Without a dependency list this runs after each render. The clean-up removes the previous
  // problem before the present one is added, so the draft does not collect stale ones, and
  // unmounting removes the last.
  useLayoutEffect(() => {
    draft.leftOver.add(entry.problem);
    return () => void draft.leftOver.delete(entry.problem);
  });
  // Runs when the message changes, not on each render, so the focus is not pulled back while the
  // person works elsewhere.
  useEffect(() => {
    if (error) inputRef.current?.focus();
  }, [error]);

  return (
    <Stack gap="small">
      <FieldFrame of={props} control={control}>
        <Combobox
          of={props}
          attributes={control.attributes}
          source={source}
          entry={entry}
          text=""
          onChoose={(_option, choice) => {
            source.forget();
            // Not awaited, since adding an entry lasts as long as its dialog is open.
            void choice?.pick?.();
          }}
        />
      </FieldFrame>
      {picked.length > 0 && (
        <Row>
          {picked.map((name, index) => (
            <Badge tone="accent" onRemove={() => onRemove(index)}>
              {name}
            </Badge>
          ))}
        </Row>
      )}
    </Stack>
  );
}

export function RecipientPicker({ draft }: { draft: SmartDraft }) {
  const { recipient, lacksRecipient } = draft;
  // The add form can end without an entry; the recipient picked before then stays.
  function take(entry: Recipient | undefined) {
    if (!entry) return;
    recipient.value = entry;
    // Clears the missing-recipient message as soon as there is one.
    lacksRecipient.value = false;
  }
  const choiceOf = (entry: Recipient): Choice => ({
    value: entry.recipientId,
    label: entry.displayName,
    sub: entry.rawBlock.replaceAll('\n', ', '),
    // The draft is filled before the request is sent, so the pick does not depend on its answer.
    // keepalive lets the request finish even if the page is left right after.
    pick() {
      take(entry);
      void filingData.call('POST /filing-pro/recipients/:recipientId/touch', {
        bare: true,
        params: { recipientId: entry.recipientId },
        keepalive: true,
      });
    },
  });
  return (
    <DirectoryPicker
      kind="recipient"
      draft={draft}
      find={async (q) =>
        mapResult(await filingData.rows('GET /filing-pro/recipients', 'recipients?', { query: { q } }), (rows) =>
          rows.map(choiceOf),
        )
      }
      onAdd={async () => take(await openRecipientForm())}
      picked={recipient.value ? [recipient.value.displayName] : []}
      onRemove={() => (recipient.value = undefined)}
      error={lacksRecipient.value && lang('Pick a recipient, or add a new one.', 'Chagua mpokeaji, au ongeza mpya.')}
    />
  );
}

/**
 * Serves the witness and the people pickers alike: `kind` narrows the search on the server, and
 * `take` says where a picked entry goes.
 */
async function findEntries(
  kind: SignatureEntry['kind'],
  q: string,
  take: (entry: SignatureEntry) => void,
): Promise<Result<Choice[]>> {
  const choiceOf = (entry: SignatureEntry): Choice => ({
    value: entry.signatureId,
    label: entry.personName,
    sub: entry.qualification || entry.title,
    pick() {
      take(entry);
      void filingData.call('POST /filing-pro/signatures/:signatureId/touch', {
        bare: true,
        params: { signatureId: entry.signatureId },
        keepalive: true,
      });
    },
  });
  return mapResult(await filingData.rows('GET /filing-pro/signatures', 'signatures?', { query: { q, kind } }), (rows) =>
    rows.map(choiceOf),
  );
}

export function WitnessPicker({ draft }: { draft: SmartDraft }) {
  const { witness } = draft;
  // Without an entry the present witness is written back unchanged, so closing the add form loses
  // nothing.
  const take = (entry: SignatureEntry | undefined) => (witness.value = entry ?? witness.value);
  return (
    <DirectoryPicker
      kind="witness"
      draft={draft}
      find={(text) => findEntries('witness', text, take)}
      onAdd={async () => take(await openWitnessForm())}
      picked={witness.value ? [witness.value.personName] : []}
      onRemove={() => (witness.value = undefined)}
    />
  );
}

interface PeoplePickerProps {
  draft: SmartDraft;
  kind: 'signatory' | 'attendee';
  people: Signal<PickedSigner[]>;
}

export function PeoplePicker({ draft, kind, people }: PeoplePickerProps) {
  const add = (person: PickedSigner) => {
    // withSignature returns a name, title and image and nothing else, so pickedId has to be put
    // back, and other fields of a directory entry do not reach the draft.
    const signed = { ...withSignature(person), pickedId: person.pickedId };
    // A person of the same name is replaced and moves to the end: adding Asha to Asha, Juma gives
    // Juma, Asha. A new array is assigned because the signal would not notice a change inside the
    // old one.
    people.value = [...people.value.filter(({ name }) => name !== person.name), signed];
  };
  // Directory entries call the name personName and the id signatureId, so both are renamed to what
  // a picked signer uses.
  const take = (entry: SignatureEntry | undefined) =>
    entry && add({ ...entry, name: entry.personName, pickedId: entry.signatureId });

  async function find(text: string) {
    // The team is read afresh for each search, and the line under a name tells whether a signature
    // is already on file.
    const team = teamPeople().map((person): Choice => ({
      value: person.userId,
      label: person.name,
      group: lang('Your team', 'Timu yako'),
      sub: dotted(
        person.title,
        person.signatureImage
          ? lang('✍ signature on file', '✍ sahihi ipo')
          : lang('no signature on file', 'hakuna sahihi'),
      ),
      pick: () => add({ ...person, pickedId: person.userId }),
    }));
    const group = wordsOf(kind).saved;
    // Team members are matched here against the text, while saved people come from the server
    // already searched. Attendees are also looked up among the saved signatories, as there is no
    // attendee kind in the directory search. The team's group is listed first.
    return mapResult(await findEntries('signatory', text, take), (saved) => [
      ...matchOptions(team, text),
      ...saved.map((choice) => ({ ...choice, group })),
    ]);
  }

  // toSpliced gives a copy without the removed person, so the signal sees a new array and the
  // badges follow.
  return (
    <DirectoryPicker
      kind={kind}
      draft={draft}
      find={find}
      onAdd={async () => take(await openSignatoryForm({ signs: kind === 'signatory' }))}
      picked={people.value.map(({ name }) => name)}
      onRemove={(index) => (people.value = people.value.toSpliced(index, 1))}
    />
  );
}
