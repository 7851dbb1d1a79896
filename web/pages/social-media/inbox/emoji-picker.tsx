/*
 * A small button that opens a popover of fixed emoji and hands the chosen one to its caller.
 * Choosing closes the popover first and then reports, so the caller decides alone what an emoji
 * means: text to insert, or a reaction.
 */
import { useSignal } from '@preact/signals';
import { Smile, X } from 'lucide-preact';
import { useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { Popover } from '#ui/overlay/popover.tsx';

const EMOJI = ['👍', '❤️', '😂', '😮', '😢', '🙏', '😊', '🎉', '✅'];

interface EmojiPickerProps {
  label: string;
  /** Offers to take a reaction back, as the empty emoji. */
  removable?: boolean;
  /**
   * Gets the empty string when the reaction is to be taken back, which can happen only if
   * removable is set. The result is ignored, so a promise returned here is not awaited.
   */
  onChoose: (emoji: string) => unknown;
}

export function EmojiPicker({ label, removable, onChoose }: EmojiPickerProps) {
  const anchor = useRef<HTMLSpanElement>(null);
  const isOpen = useSignal(false);
  // Both the emoji and the remove button come through here, so neither can leave the popover open.
  function choose(emoji: string) {
    isOpen.value = false;
    onChoose(emoji);
  }
  return (
    <span ref={anchor}>
      <IconButton
        size="small"
        icon={Smile}
        label={label}
        aria-expanded={isOpen.value}
        onClick={() => (isOpen.value = !isOpen.value)}
      />
      {isOpen.value && (
        <Popover anchor={anchor} onClose={() => (isOpen.value = false)}>
          <div class="inbox-emoji">
            {EMOJI.map((emoji) => (
              <Button variant="ghost" onClick={() => choose(emoji)}>
                {emoji}
              </Button>
            ))}
            {removable && (
              <IconButton icon={X} label={lang('Remove reaction', 'Ondoa hisia')} onClick={() => choose('')} />
            )}
          </div>
        </Popover>
      )}
    </span>
  );
}
