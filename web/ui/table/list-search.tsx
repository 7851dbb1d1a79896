import { useState } from 'preact/hooks';
import { SearchBox } from '../screen/search-box.tsx';

interface ListSearchProps {
  id?: string;
  placeholder?: string;
  /** Waits for a pause in typing, since each search is a request. */
  asksServer: boolean;
  query: string;
  onQuery: (text: string) => void;
}

export function ListSearch({ asksServer, query, onQuery, ...box }: ListSearchProps) {
  const [typed, setTyped] = useState(query);
  // A list may turn out to be too long to be searched here while somebody is typing.
  const searchHere = (text: string) => {
    setTyped(text);
    onQuery(text);
  };
  if (asksServer) return <SearchBox {...box} value={typed} onInput={setTyped} onSearch={onQuery} />;
  return <SearchBox {...box} value={query} onInput={searchHere} />;
}
