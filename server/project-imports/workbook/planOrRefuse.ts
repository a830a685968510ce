import { Refusal } from '../../Refusal.ts';
import { writeSentence } from '../../records/writeSentence.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { Impossible } from './Workbench.ts';

/** Plans a decision. If it is impossible, refuses it with the reason. */
export function planOrRefuse<Plan>(plan: () => Plan, language: IssueLanguage): Plan {
  try {
    return plan();
  } catch (error) {
    throw error instanceof Impossible ? reject(writeSentence(language, error.sentence)) : error;
  }
}

export function reject(explanation: string): Refusal {
  return new Refusal(422, 'PHYSICAL_VALIDATION_REJECTED', undefined, explanation);
}
