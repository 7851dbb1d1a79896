/*
 * Shows the signature menu of a message being written, where a signature can be picked, starred,
 * deleted or made from the message's text or a picture. Picking alters the draft alone. The other
 * actions go through `change`, which makes sure the list has been read, sends the request and
 * reads the list again, so the rows follow the shared `signatures` signal and are not patched by
 * hand. Problems are reported through the `Writing` that the menu belongs to.
 */
import { Image, Pen, Signature as SignatureIcon, Star, X } from 'lucide-preact';
import { useRef, useState } from 'preact/hooks';
import type { Signature } from '#contract/mail/signature.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Popover } from '#ui/overlay/popover.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { pickImage, PICTURE_TYPES, SIGNATURE_PICTURE } from '../compose/pictures-and-links.ts';
import type { Writing } from '../compose/writing.ts';
import { friendlyError } from '../session/error-texts.ts';
import { mailCall } from '../session/mail-call.ts';
import { applySignature, ownWordsOf } from './signature-block.ts';
import { loadSignatures, signatures, signaturesUnread } from './signature-list.ts';

/**
 * The request comes as a function because it must not be built before the list is known:
 * `persistSignature` counts the list to choose a name and the default. If the first read fails,
 * nothing is sent.
 */
async function change({ fail, clearFail }: Writing, request: () => Promise<Result>): Promise<void> {
  if (signaturesUnread.peek() && !(await loadSignatures())) return fail(friendlyError('signatures_unread'));
  const result = await saveOnce(request);
  // A stored change still ends in a message when the second read fails, since the rows on screen
  // are then out of date. An earlier message is cleared once both steps succeed.
  if (!result.ok) fail(friendlyError(result));
  else if (await loadSignatures()) clearFail();
  else fail(friendlyError('signatures_unread'));
}

function persistSignature(writing: Writing, html: string): Promise<void> {
  return change(writing, () => {
    // Counted inside the callback, after `change` has read the list. With no signatures the new
    // one is "Signature 1" and the default; with two it is "Signature 3" and not the default.
    const count = signatures.peek().length;
    const name = `${lang('Signature', 'Sahihi')} ${count + 1}`;
    return mailCall('POST /mail/signatures', { body: { name, html, isDefault: count === 0 }, updates: false });
  });
}

function saveOwnWords(writing: Writing) {
  // An empty result sends nothing and asks the person to write something first.
  const html = ownWordsOf(writing.editor.read());
  if (html) return persistSignature(writing, html);
  return writing.fail(lang('Write the signature in the message first.', 'Andika kwanza sahihi kwenye ujumbe.'));
}

async function savePicture(writing: Writing, file: File): Promise<void> {
  const picture = await pickImage(file, SIGNATURE_PICTURE);
  if ('html' in picture) await persistSignature(writing, picture.html);
  else writing.fail(picture.problem);
}

/** The keyboard could not otherwise reach a popover from within a dialog. */
function focusFirstControl(menu: HTMLElement | null): void {
  // The ref is also called with null when the menu goes away, hence the `?.`. As this function is
  // defined once at module level, a new render does not call it again and pull the focus back to
  // the checkbox.
  queueMicrotask(() => menu?.querySelector('input')?.focus({ preventScroll: true }));
}

function SignatureRow({
  writing,
  signature,
  onPicked,
}: {
  writing: Writing;
  signature: Signature;
  onPicked: () => void;
}) {
  const { id, name, html, isDefault = false } = signature;
  // Sending the id along with the unchanged name and text addresses the existing signature. The
  // star is a toggle, so pressing it on the default signature asks for no default.
  const star = () =>
    mailCall('POST /mail/signatures', { body: { id, name, html, isDefault: !isDefault }, updates: true });
  async function remove() {
    const question = lang(`Delete the signature “${name}”?`, `Futa sahihi “${name}”?`);
    if (!(await vxConfirm(question, { danger: true }))) return;
    await change(writing, () => mailCall('DELETE /mail/signatures', { query: { id } }));
  }
  function pick() {
    // Picking a signature also ticks the include box, so the checkbox agrees with what the message
    // now holds.
    writing.fields.includeSignature.value = true;
    applySignature(writing.editor, html);
    onPicked();
  }
  return (
    <Row gap="none" wrap={false}>
      <Button variant="ghost" size="small" title={signature.mailboxEmail} onClick={pick}>
        <span class="truncate">{name}</span>
      </Button>
      <IconButton
        icon={Star}
        size="small"
        label={lang('Use by default', 'Tumia kwa kawaida')}
        aria-pressed={isDefault}
        onClick={() => change(writing, star)}
      />
      <IconButton icon={X} size="small" label={`${WORDS.delete()} ${name}`} onClick={remove} />
    </Row>
  );
}

export function SignatureMenu({ writing }: { writing: Writing }) {
  const anchor = useRef<HTMLSpanElement>(null);
  const [isOpen, setOpen] = useState(false);
  const close = () => setOpen(false);
  const title = lang('Signatures', 'Sahihi');
  // An empty list has two meanings: it could not be read, or there is nothing in it. The flag
  // tells them apart.
  const emptyText = signaturesUnread.value
    ? friendlyError('signatures_unread')
    : lang('No signatures yet.', 'Bado hakuna sahihi.');

  function toggle() {
    // Opening the menu tries an unread list again without waiting for it. The rows appear when the
    // signal changes.
    if (!isOpen && signaturesUnread.peek()) void loadSignatures();
    setOpen(!isOpen);
  }

  const menu = (choosePicture: () => void) => (
    <div id="sigMenu" class="sig-menu" role="dialog" aria-label={title} ref={focusFirstControl}>
      <strong>{title}</strong>
      <CheckboxField
        label={lang('Include signature', 'Weka sahihi')}
        field={writing.fields.includeSignature}
        onChange={writing.renewSignature}
      />
      {signatures.value.map((signature) => (
        <SignatureRow key={signature.id} writing={writing} signature={signature} onPicked={close} />
      ))}
      {signatures.value.length === 0 && <p class="muted">{emptyText}</p>}
      <Button id="sigSaveBody" size="small" icon={Pen} onClick={() => saveOwnWords(writing)}>
        {lang('Save as signature', 'Hifadhi kama sahihi')}
      </Button>
      <Button id="sigAddImage" size="small" icon={Image} onClick={choosePicture}>
        {lang('Picture signature', 'Sahihi ya picha')}
      </Button>
    </div>
  );

  // `ChooseFiles` stays mounted while the menu is closed, so a file picked after the popover has
  // gone is still received.
  return (
    <span ref={anchor}>
      <IconButton id="sigBtn" icon={SignatureIcon} label={title} aria-expanded={isOpen} onClick={toggle} />
      <ChooseFiles accept={PICTURE_TYPES} onFiles={([file]) => file && savePicture(writing, file)}>
        {(choosePicture) =>
          isOpen && (
            <Popover anchor={anchor} onClose={close}>
              {menu(choosePicture)}
            </Popover>
          )
        }
      </ChooseFiles>
    </span>
  );
}
