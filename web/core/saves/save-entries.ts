import { mapResult, type Result } from '../requests/request.ts';
import { joinEntries } from './join.ts';
import { readAfresh } from './save.ts';

interface ListSave<Row, Reply> {
  /** The list as the person found it, and as he left it. */
  before: readonly Row[];
  mine: readonly Row[];
  /** The member that names an entry. */
  idField: keyof Row & string;
  read: () => Promise<Result<readonly Row[]>>;
  send: (rows: Row[]) => Promise<Result<Reply>>;
}

/** For a list that is sent whole: puts on it, as it stands now, only the entries that the person changed. */
export async function saveEntries<Row extends object, Reply>({
  before,
  mine,
  idField,
  read,
  send,
}: ListSave<Row, Reply>): Promise<Result<Reply>> {
  const current = mapResult(await readAfresh(read), (theirs) => joinEntries({ before, mine, theirs }, idField));
  return current.ok ? send(current.data) : current;
}
