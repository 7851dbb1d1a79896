import { Sparkles } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { hrApi } from '#features/hr/hr-api.ts';
import { Button } from '#ui/button.tsx';
import { toast } from '#ui/toast.tsx';

/** What the AI is told of the job. */
export interface JobBrief {
  jobTitle: string;
  employmentType?: string;
  jobDescription?: string;
  requirements?: string[];
}

interface GenerateButtonProps<Item, Key extends string> {
  id: string;
  path: 'generate-pipeline' | 'generate-scorecard' | 'generate-form';
  brief: JobBrief;
  /** Where the reply holds its list. */
  listKey: Key;
  success: string;
  onGenerated: (items: Item[], name: string | undefined) => void;
}

export function GenerateButton<Item, Key extends string>(props: GenerateButtonProps<Item, Key>) {
  async function generate() {
    const result = await hrApi.post<Partial<Record<Key, Item[]>> & { name?: string; title?: string }>(
      `/ai-agent/recruiting/${props.path}`,
      { ...props.brief, jobTitle: props.brief.jobTitle || 'Role' },
    );
    const items = result.ok && result.data[props.listKey];
    if (!result.ok || !Array.isArray(items) || items.length === 0) {
      return toast(lang('AI generation unavailable right now', 'Uundaji kwa AI haupatikani kwa sasa'), 'error');
    }
    props.onGenerated(items, result.data.name ?? result.data.title);
    toast(props.success);
  }

  return (
    <Button id={props.id} icon={Sparkles} busyLabel={lang('Generating…', 'Inaunda…')} onClick={generate}>
      {lang('Generate with AI', 'Unda kwa AI')}
    </Button>
  );
}
