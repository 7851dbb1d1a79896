import { Search } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { useFittingPlaceholder } from '../form/fitting-placeholder.ts';
import './toolbar-controls.css';

export const SEARCH_PAUSE_MS = 250;

interface SearchBoxProps {
  value: string;
  onInput: (text: string) => void;
  /** For a search that asks the server: called with the trimmed text after a pause in typing. */
  onSearch?: (text: string) => void;
  /** Also its accessible name. */
  placeholder?: string;
  id?: string;
  /** Enter sends the form that it stands in, as where the form is the search. Elsewhere it never saves one. */
  sendsForm?: boolean;
}

export function SearchBox(props: SearchBoxProps) {
  const { value, onInput, onSearch, placeholder = lang('Search…', 'Tafuta…'), id, sendsForm } = props;
  const pause = useRef(0);
  const box = useRef<HTMLDivElement>(null);
  useFittingPlaceholder(box, placeholder);
  useEffect(() => () => clearTimeout(pause.current), []);

  function type(text: string) {
    onInput(text);
    clearTimeout(pause.current);
    if (onSearch) pause.current = window.setTimeout(onSearch, SEARCH_PAUSE_MS, text.trim());
  }

  return (
    <div ref={box} class="search-box">
      <Search size={15} aria-hidden="true" />
      <input
        id={id}
        class="toolbar-control"
        type="search"
        autocomplete="off"
        aria-label={placeholder}
        placeholder={placeholder}
        value={value}
        onInput={(event) => type(event.currentTarget.value)}
        onKeyDown={(event) => !sendsForm && event.key === 'Enter' && event.preventDefault()}
      />
    </div>
  );
}
