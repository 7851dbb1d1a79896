/*
 * Shows a searchable panel of emoji beside its anchor and hands the picked one to the caller. The
 * search text lives in a signal, so each letter typed draws the list again with the emoji whose
 * words hold it. Whether the panel is open is the caller's business: it is told to close and must
 * stop drawing it.
 */
import { useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Popover } from '#ui/overlay/popover.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';

/** Each with the words that find it, in both languages. */
const EMOJI_SET = Object.entries({
  '👍': 'yes like sawa',
  '👎': 'no hapana',
  '👏': 'clap hongera',
  '🙏': 'thanks please asante',
  '🤝': 'deal makubaliano',
  '💪': 'strong nguvu',
  '👋': 'hello habari',
  '👀': 'look angalia',
  '😀': 'smile tabasamu',
  '😂': 'laugh cheka',
  '😊': 'happy furaha',
  '😍': 'love penda',
  '🤔': 'think fikiri',
  '😮': 'wow shangaa',
  '😢': 'sad pole',
  '😅': 'relief nafuu',
  '❤️': 'heart moyo',
  '🔥': 'fire moto',
  '🎉': 'party sherehe',
  '💯': 'hundred mia',
  '✅': 'done tayari',
  '❌': 'wrong kosa',
  '⚠️': 'warning tahadhari',
  '❓': 'question swali',
  '💡': 'idea wazo',
  '📌': 'pin muhimu',
  '⏰': 'time muda',
  '📞': 'phone simu',
  '💰': 'money pesa',
  '📈': 'growth ukuaji',
  '📦': 'stock mzigo',
  '🚚': 'delivery lori',
});

interface EmojiPickerProps {
  anchor: { readonly current: HTMLElement | null };
  onPick: (emoji: string) => void;
  /**
   * Also called on a pick, just before `onPick`.
   */
  onClose: () => void;
}

export function EmojiPicker({ anchor, onPick, onClose }: EmojiPickerProps) {
  const search = useSignal('');
  const panel = useRef<HTMLDivElement>(null);
  // The empty list makes this run once, after the first drawing, so that the member can type at
  // once.
  useEffect(() => panel.current?.querySelector('input')?.focus(), []);
  // Compared as one piece with the emoji and its words joined by blanks: `saw` finds 👍 through
  // `sawa`, but `sawa yes` does not, as the order differs. Only the search is put in lower case,
  // so the words in the set must be written that way. An empty search keeps every emoji.
  const wanted = search.value.trim().toLowerCase();

  function pick(emoji: string) {
    // Closing goes first because the receiver may move the focus, as the composer does when it
    // puts the emoji in its textarea.
    onClose();
    onPick(emoji);
  }

  return (
    <Popover anchor={anchor} onClose={onClose}>
      <div ref={panel} class="chat-emoji">
        <SearchBox
          placeholder={lang('Search emoji...', 'Tafuta emoji...')}
          value={search.value}
          onInput={(text) => (search.value = text)}
        />
        {EMOJI_SET.filter((entry) => entry.join(' ').includes(wanted)).map(([emoji]) => (
          <button key={emoji} type="button" onClick={() => pick(emoji)}>
            {emoji}
          </button>
        ))}
      </div>
    </Popover>
  );
}
