import { useEffect, useState } from 'preact/hooks';
import { SearchBox } from '../search-box.tsx';

interface ListSearchProps {
  id?: string;
  placeholder?: string;
  /** Waits for a pause in typing, since each search is a request. */
  asksServer: boolean;
  /** Paints the typed letter first, and searches in the frame after. */
  isLongList: boolean;
  query: string;
  onQuery: (text: string) => void;
}

export function ListSearch({ asksServer, isLongList, query, onQuery, ...box }: ListSearchProps) {
  const [typed, setTyped] = useState(query);
  useEffect(() => {
    if (!asksServer && typed !== query) onQuery(typed);
  }, [typed]);

  function type(text: string) {
    setTyped(text);
    if (!asksServer && !isLongList) onQuery(text);
  }

  return <SearchBox {...box} value={typed} onInput={type} onSearch={asksServer ? onQuery : undefined} />;
}
