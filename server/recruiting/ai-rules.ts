/*
 * Builds pipelines, scorecards, application forms and screening results by fixed rules, without
 * calling a model. The draft functions put the job title into set templates, while screening
 * compares the words of the job's requirements with the candidate's answers and notes. Nothing is
 * stored here: each function returns a plain value to its caller.
 */
import type { Candidate } from '#contract/recruiting/candidate.ts';
import type { GeneratedCriterion, GeneratedField, GeneratedStage } from '#contract/recruiting/library-requests.ts';
import type { Requisition } from '#contract/recruiting/requisition.ts';
import { say } from '#server/platform/language.ts';

// What the sandbox model answers to recruiting's own prompts.

const MOST_QUESTIONS = 6;

interface JobPrompt {
  jobTitle: string;
  requirements?: string[] | undefined;
}

export function draftPipeline({ jobTitle, employmentType }: JobPrompt & { employmentType: string }) {
  // Interns and contract workers skip the practical test, which leaves five stages instead of six.
  // The test shares the canonical stage 'screening' with the phone call.
  const isShort = employmentType === 'intern' || employmentType === 'contract';
  const stages: GeneratedStage[] = [
    { name: 'Applications', canonicalStage: 'applied' },
    { name: 'Phone screening', canonicalStage: 'screening' },
    ...(isShort ? [] : [{ name: 'Practical test', canonicalStage: 'screening' }]),
    { name: 'Interview', canonicalStage: 'interview' },
    { name: 'Offer', canonicalStage: 'offer' },
    { name: 'First day', canonicalStage: 'hired' },
  ];
  return { name: `Hiring a ${jobTitle}`, stages };
}

export function draftScorecard({ jobTitle }: JobPrompt) {
  // The weights add up to 100 (35 + 30 + 20 + 15), so a change to one has to be balanced in
  // another.
  const criteria: GeneratedCriterion[] = [
    { label: `Experience as ${jobTitle}`, weight: 35, description: 'Similar work, and for how long' },
    { label: 'Practical skills', weight: 30, description: 'Shown in a short task, not only told' },
    { label: 'Communication', weight: 20, description: 'Clear in English and Swahili' },
    { label: 'Reliability', weight: 15, description: 'What former employers say' },
  ];
  return { name: `${jobTitle} scorecard`, criteria };
}

export function draftForm({ jobTitle, requirements = [] }: JobPrompt) {
  // A job with nine requirements gets six yes/no questions and the two fixed fields, eight in all.
  // Each label repeats its requirement, which is what lets `screenCandidate` match a plain "yes".
  const fields: GeneratedField[] = [
    ...requirements.slice(0, MOST_QUESTIONS).map((requirement) => ({
      type: 'yes_no',
      label: `Do you meet this requirement: ${requirement}`,
      required: true,
    })),
    { type: 'number', label: 'Years of experience', required: true },
    {
      type: 'select',
      label: 'How soon could you start?',
      options: ['At once', 'Within two weeks', 'In a month or later'],
    },
  ];
  return { title: `Apply — ${jobTitle}`, fields };
}

/**
 * Words of fewer than four letters or digits are dropped, so "SQL" gives nothing and a requirement
 * made only of such words is never met.
 */
const longWords = (text: string) => text.toLowerCase().match(/[\p{L}\d]{4,}/gu) ?? [];

/** A requirement counts as met when the application, or what the team noted, speaks of it. */
export function screenCandidate({ candidate, job }: { candidate: Candidate; job: Requisition }) {
  const answers = candidate.application?.answers ?? [];
  // A plain "yes" speaks of whatever was asked.
  const told = answers.map(({ label, value }) => (value === 'yes' ? label : value));
  const known = new Set(longWords([...told, candidate.notes].join(' ')));
  // One shared word is enough: "Driving licence class B" is met by a note that says "has a
  // licence".
  const met = job.requirements.filter((requirement) => longWords(requirement).some((word) => known.has(word)));
  const asked = job.requirements.length;
  const named = met.length > 0 ? `: ${met.join('; ')}` : '';
  // Two of three requirements met gives 67. A job without requirements gets 50, which also avoids
  // a division by zero.
  return {
    score: asked > 0 ? Math.round((100 * met.length) / asked) : 50,
    summary:
      asked > 0
        ? say([
            `Mentions ${met.length} of the job's ${asked} requirements${named}.`,
            `Anagusia sifa ${met.length} kati ya ${asked} zinazohitajika${named}.`,
          ])
        : say(['The job lists no requirements to compare with.', 'Tangazo la kazi halina sifa za kulinganisha.']),
  };
}
