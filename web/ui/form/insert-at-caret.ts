/** Writes over what is selected in a text box, else at its caret, as if it had been typed. */
export function insertAtCaret(box: HTMLInputElement | HTMLTextAreaElement | null, text: string): void {
  if (!box) return;
  box.setRangeText(text, box.selectionStart ?? box.value.length, box.selectionEnd ?? box.value.length, 'end');
  box.dispatchEvent(new Event('input', { bubbles: true }));
  box.focus();
  // A menu or a popover that closes now takes the focus back to its own button first.
  requestAnimationFrame(() => box.focus());
}
