/*
 * Serves the engineering review of an imported workbook: reading it, running or previewing an
 * action, undoing an action and suggesting values for a cable. The handlers that write get the
 * draft through `readCorrection`, change it in place, and then describe the same draft for the
 * answer. `explainRefusals` wraps every handler here, so refusals from the inner functions pass
 * through it.
 */
import {
  EngineeringInput,
  type EvsSuggestion,
  SuggestionInput,
} from '../../src/core/contracts/engineeringActions.ts';
import type { EngineeringAnswer, UndoAnswer } from '../../src/core/contracts/engineeringReview.ts';
import { EditedState } from '../../src/core/contracts/importWorkbook.ts';
import { request } from '../http/request.ts';
import { describeSession } from '../project-imports/describeSession.ts';
import { describeReview } from '../project-imports/engineering/describeReview.ts';
import { checkAction, runAction } from '../project-imports/engineering/runAction.ts';
import { suggestEvs } from '../project-imports/engineering/suggestEvs.ts';
import { undoAction } from '../project-imports/engineering/undoAction.ts';
import { surveyOf } from '../project-imports/Survey.ts';
import { found } from '../Refusal.ts';
import { explainRefusals } from './explainRefusals.ts';
import { languageOf } from './importRequests.ts';
import { bulkRules, readCorrection, workbookOf } from './readCorrection.ts';

/** The engineering review of an imported workbook. */
export const engineeringRequests = [
  request(
    'GET /project-imports/:sessionId/engineering-review',
    { adminOnly: true },
    explainRefusals((call) => describeReview(call.store.records, workbookOf(call), languageOf(call))),
  ),

  request(
    'POST /project-imports/:sessionId/engineering-review/action',
    bulkRules,
    explainRefusals((call): EngineeringAnswer => {
      const { draft, input } = readCorrection(call, EngineeringInput);
      const { dryRun, action } = input;
      const language = languageOf(call);
      // Returns before `call.change()` is reached, so a preview starts no change. It goes to
      // `checkAction`, which gets the draft without anything to record a change with.
      if (dryRun) return { dryRun, impact: checkAction(draft, action, language) };
      // The order of these properties matters, as they are evaluated from top to bottom:
      // `runAction` changes the draft, and `session` and `review` describe the result. With
      // `impact` last, the client would get the state before the action.
      return {
        dryRun,
        impact: runAction(draft, call.change(), action, language),
        session: describeSession(call.store.records, draft, language),
        review: describeReview(call.store.records, draft, language),
      };
    }),
  ),

  request(
    'POST /project-imports/:sessionId/engineering-review/undo',
    { adminOnly: true },
    explainRefusals((call): UndoAnswer => {
      const { draft } = readCorrection(call, EditedState);
      const language = languageOf(call);
      // Has to run before the answer is put together, because the session and the review are read
      // from the draft that it changes.
      const undoneSummary = undoAction(draft, call.change(), language);
      return {
        undoneSummary,
        session: describeSession(call.store.records, draft, language),
        review: describeReview(call.store.records, draft, language),
      };
    }),
  ),

  // Only returns a suggestion, and stores nothing.
  request(
    'POST /project-imports/:sessionId/engineering-review/suggest-evs',
    { adminOnly: true },
    explainRefusals((call): EvsSuggestion => {
      const language = languageOf(call);
      const survey = surveyOf(workbookOf(call), language);
      const { cableId } = call.read(SuggestionInput);
      // The client knows a cable by the id that the survey gives it, and not by its key in the
      // model, so the ids are compared. An id that no longer fits a cable gives undefined, which
      // goes to `found`.
      const cable = survey.model.cables.find(({ key }) => survey.idOf(key) === cableId);
      return suggestEvs(survey, found(cable), language);
    }),
  ),
];
