/*
 * Holds guarantors and collateral in form fields while an application is being filled in, and
 * stores them once it has an id. PendingSecurityFields uses the same dialogs as the saved records,
 * but their save step merely hands the entry back, so no request is made while the user edits.
 * After the application is created, storeSecurity sends each entry through addGuarantor or
 * addCollateral. Its answer is a list of readable lines, empty when everything was stored.
 */
import { Handshake, Pencil, Plus, Tag, X } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import type { CollateralInput, GuarantorInput } from '#contract/microfinance/applications/application-requests.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText, succeed } from '#core/requests/request.ts';
import { propertyKinds, relationships } from '#features/microfinance/client-terms.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import type { Field, Fields } from '#ui/form/field.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { openCollateralForm, openGuarantorForm } from './security-forms.tsx';
import { addCollateral, addGuarantor, type Stored, type WithFiles } from './security-requests.ts';

/** What is captured with a new application, before there is one to store it against. */
export interface PendingSecurity {
  /**
   * The chosen files wait here as File objects beside the fields and are uploaded only by
   * storeSecurity.
   */
  guarantors: WithFiles<GuarantorInput>[];
  collateral: WithFiles<CollateralInput>[];
}

/** Answers a line for each step that failed. One failure does not stop the rest. */
export async function storeSecurity(applicationId: string, pending: PendingSecurity): Promise<string[]> {
  const lines: string[] = [];
  // The request is already under way when its promise arrives here. Since each call is awaited
  // before the loop moves on, the entries are still stored one at a time, guarantors before
  // collateral.
  async function store(kind: string, stored: Stored) {
    const result = await stored;
    const file = lang(`${kind} file`, `faili la ${kind}`);
    // A stored record can still have lost files, and each gets its own line, such as "guarantor
    // file: id.pdf: " followed by the reason. A record that was not stored gives a single line
    // without a file name.
    if (result.ok) lines.push(...result.data.map((lost) => `${file}: ${lost.fileName}: ${failureText(lost)}`));
    else lines.push(`${kind}: ${failureText(result)}`);
  }
  for (const entry of pending.guarantors)
    await store(lang('guarantor', 'mdhamini'), addGuarantor(applicationId, entry));
  for (const entry of pending.collateral)
    await store(lang('collateral', 'dhamana'), addCollateral({ applicationId }, entry));
  return lines;
}

/**
 * Builds the rows and the add action for one field, so both kinds of security share the handling
 * of edit and remove. It calls no hooks of its own and runs again on each render, which keeps the
 * indexes in the buttons in step with the list.
 */
function pendingList<Body>(
  field: Field<WithFiles<Body>[]>,
  openForm: (entry: Partial<WithFiles<Body>>) => Promise<WithFiles<Body> | undefined>,
  describe: (body: Body) => { leading: ComponentChildren; title: string; detail: string },
) {
  // Also serves for adding, when the index equals the length. With two entries, edit(2) finds
  // nothing at that place, opens a blank form, and toSpliced(2, 1, entry) appends the result;
  // edit(0) replaces the first entry.
  async function edit(index: number) {
    const entry = await openForm(field.value[index] ?? {});
    // Cancelling gives undefined and leaves the list alone. A new array is assigned, because
    // changing the old one in place would not set the field.
    if (entry) field.value = field.value.toSpliced(index, 1, entry);
  }

  const items = field.value.map(({ body, files }, index) => {
    const look = describe(body);
    const buttons = (
      <>
        <IconButton icon={Pencil} size="small" label={WORDS.edit()} onClick={() => void edit(index)} />
        <IconButton
          icon={X}
          size="small"
          label={WORDS.remove()}
          onClick={() => (field.value = field.value.toSpliced(index, 1))}
        />
      </>
    );
    // The detail must follow the spread, or the plain text from describe would replace the one
    // with the file count. The count is left out when there are no files.
    return <Item {...look} detail={dotted(look.detail, files.length > 0 && `📎 ${files.length}`)} trailing={buttons} />;
  });
  return { items, add: () => void edit(field.value.length) };
}

interface PendingSecurityProps {
  fields: Fields<PendingSecurity>;
  /**
   * Adds the star to the legend and has no other effect in this component.
   */
  required: boolean;
  hint: string | undefined;
}

export function PendingSecurityFields({ fields, required, hint }: PendingSecurityProps) {
  // Passing succeed as the save step makes the dialog answer with the entry itself, files
  // included.
  const collateral = pendingList(
    fields.collateral,
    (entry) => openCollateralForm(entry, succeed),
    ({ type, description, estimatedValue }) => ({
      leading: <IconBox icon={Tag} />,
      title: `${propertyKinds.label(type)} — ${description}`,
      detail: formatMoney(estimatedValue),
    }),
  );
  const guarantors = pendingList(
    fields.guarantors,
    (entry) => openGuarantorForm(entry, succeed),
    ({ firstName, lastName, phoneNumber, relationship }) => ({
      leading: <IconBox icon={Handshake} />,
      title: `${firstName} ${lastName}`,
      detail: dotted(formatPhone(phoneNumber), relationships.label(relationship)),
    }),
  );
  const items = [...collateral.items, ...guarantors.items];

  return (
    <FieldSet legend={lang('Security', 'Dhamana na wadhamini') + (required ? ' *' : '')} description={hint} columns={1}>
      {items.length > 0 && <ItemList>{items}</ItemList>}
      <Row>
        <Button size="small" icon={Plus} onClick={collateral.add}>
          {lang('Add collateral', 'Ongeza dhamana')}
        </Button>
        <Button size="small" icon={Plus} onClick={guarantors.add}>
          {lang('Add guarantor', 'Ongeza mdhamini')}
        </Button>
      </Row>
    </FieldSet>
  );
}
