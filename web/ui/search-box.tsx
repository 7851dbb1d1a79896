/*
 * Draws a search field that keeps no text of its own: each input goes to `onInput` at once and
 * untrimmed, and the caller must hand it back as `value` to keep the two in step.
 */
import { Search } from 'lucide-preact';
import { lang } from '#core/language.ts';
import './toolbar-controls.css';

interface SearchBoxProps {
  value: string;
  onInput: (text: string) => void;
  /** Also its accessible name. */
  placeholder?: string;
  id?: string;
}

export function SearchBox({ value, onInput, placeholder = lang('Search…', 'Tafuta…'), id }: SearchBoxProps) {
  return (
    <div class="search-box">
      <Search size={15} aria-hidden="true" />
      <input
        id={id}
        class="toolbar-control"
        type="search"
        autocomplete="off"
        aria-label={placeholder}
        placeholder={placeholder}
        value={value}
        onInput={(event) => onInput(event.currentTarget.value)}
      />
    </div>
  );
}
