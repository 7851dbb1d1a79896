/*
 * Offers a button that asks the AI for a list of items and puts the answer into a draft held by
 * the caller. The caller supplies the request, which must deliver its list as items, and
 * entriesFrom, which turns those items into draft entries. The result is written straight to the
 * two fields, and the outcome is told in a toast.
 */
import { Sparkles } from 'lucide-preact';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import type { Field } from '#ui/form/field.ts';

/** What the AI is told of the job. */
export interface JobBrief {
  jobTitle: string;
  jobDescription: string;
  requirements: string[];
}

export const titleForAi = ({ jobTitle }: JobBrief) => jobTitle || 'Role';

interface GenerateButtonProps<Item, Entry> {
  id: string;
  request: () => Promise<Result<{ items?: Item[]; name?: string; sandboxNote?: string }>>;
  success: string;
  name: Field<string>;
  entries: Field<Entry[]>;
  entriesFrom: (items: Item[]) => Entry[];
}

/** What is typed while the AI is at work stays. */
export function GenerateButton<Item, Entry>({
  id,
  request,
  success,
  name,
  entries,
  entriesFrom,
}: GenerateButtonProps<Item, Entry>) {
  async function generate() {
    // Taken before the await, so that the later comparisons can tell whether the user edited
    // either field in the meantime.
    const before = { name: name.value, entries: entries.value };
    const result = await request();
    // A failed request, a missing list and an empty list all end in the same error toast, and the
    // draft is left alone.
    const items = result.ok && result.data.items;
    if (!result.ok || !Array.isArray(items) || items.length === 0) {
      return toast(lang('AI generation unavailable right now', 'Uundaji kwa AI haupatikani kwa sasa'), 'error');
    }
    // The arrays are compared by identity, so an edit is noticed when it puts a new array into the
    // field, even one with equal contents.
    if (entries.value !== before.entries) {
      return toast(
        lang('You changed this list meanwhile, so it stays as it is', 'Umebadilisha orodha hii, hivyo imebaki ilivyo'),
        'info',
      );
    }
    entries.value = entriesFrom(items);
    // The name is judged separately: one typed during the wait is kept while the entries are still
    // replaced.
    if (result.data.name && name.value === before.name) name.value = result.data.name;
    toast(dotted(success, result.data.sandboxNote));
  }

  return (
    <Button id={id} icon={Sparkles} busyLabel={lang('Generating…', 'Inaunda…')} onClick={generate}>
      {lang('Generate with AI', 'Unda kwa AI')}
    </Button>
  );
}
