import { Sparkles } from 'lucide-preact';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { toast } from '#ui/feedback/toast.tsx';

/** What the AI is told of the job. */
export interface JobBrief {
  jobTitle: string;
  jobDescription: string;
  requirements: string[];
}

export const titleForAi = ({ jobTitle }: JobBrief) => jobTitle || 'Role';

interface GenerateButtonProps<Item> {
  id: string;
  request: () => Promise<Result<{ items?: Item[]; name?: string; sandboxNote?: string }>>;
  success: string;
  onGenerated: (items: Item[], name: string | undefined) => void;
}

export function GenerateButton<Item>({ id, request, success, onGenerated }: GenerateButtonProps<Item>) {
  async function generate() {
    const result = await request();
    const items = result.ok && result.data.items;
    if (!result.ok || !Array.isArray(items) || items.length === 0) {
      return toast(lang('AI generation unavailable right now', 'Uundaji kwa AI haupatikani kwa sasa'), 'error');
    }
    onGenerated(items, result.data.name);
    toast(dotted(success, result.data.sandboxNote));
  }

  return (
    <Button id={id} icon={Sparkles} busyLabel={lang('Generating…', 'Inaunda…')} onClick={generate}>
      {lang('Generate with AI', 'Unda kwa AI')}
    </Button>
  );
}
