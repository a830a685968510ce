import { useEffect, useRef, useState } from 'react';
import type { EngineeringAction, EngineeringDraft } from '../../core/contracts/engineeringActions.ts';
import type {
  ActionImpact,
  EngineeringAnswer,
  EngineeringReview,
} from '../../core/contracts/engineeringReview.ts';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useCorrector } from '../wizard/CorrectorContext.ts';
import { fetchEngineeringReview, submitEngineeringAction } from '../wizard/engineeringClient.ts';
import { importErrorText } from '../wizard/importErrorText.ts';
import type { EditorProps } from './EditorProps.ts';

interface Held<Wish> {
  readonly wish: Wish;
  readonly action: EngineeringDraft;
  readonly impact: ActionImpact;
  /** What it was checked against. */
  readonly state: State;
}

/** The review that an action is sent for. Its hash says nothing of what was merely confirmed since. */
type State = Pick<EngineeringReview, 'version' | 'modelHash' | 'history'>;

interface Step {
  readonly dryRun: boolean;
  /** What the user has agreed to. */
  readonly checked?: ActionImpact;
  readonly mayOverwrite?: boolean;
  readonly keepsInput?: boolean;
  readonly state?: State;
}

type SavedAnswer = Extract<EngineeringAnswer, { dryRun: false }>;

type Failure = { readonly text: TextKey } | { readonly error: unknown };

interface Options<Wish> extends Pick<EditorProps, 'session' | 'review' | 'online' | 'onApplied'> {
  /** The task that it belongs to, which can depend on the wish. */
  readonly groupId?: string | undefined | ((wish: Wish) => string | undefined);
  /** The action that carries out a wish, made of the form as it is now; or the text that says what is missing. */
  readonly build: (wish: Wish) => EngineeringDraft | TextKey;
  readonly explain?: (error: unknown) => string;
}

export type EngineeringWork<Wish> = ReturnType<typeof useEngineeringAction<Wish>>;

/**
 * The one way on which the engineering review changes an import: `check` tells the impact, `save` carries out what was
 * checked. A `Wish` names what a button asks for, where an editor has several.
 */
export function useEngineeringAction<Wish = void>(options: Options<Wish>) {
  const { session, review, online, groupId, onApplied, build, explain = importErrorText } = options;
  const { t } = useTexts();
  const { isBusy, canCorrect, correct } = useCorrector();
  const [held, setHeld] = useState<Held<Wish>>();
  const [confirmOverwrite, setConfirmOverwrite] = useState(false);
  const [failure, setFailure] = useState<Failure>();
  const [isSending, setIsSending] = useState(false);
  /** Rises whenever the form asks for something else, also while a check is under way. */
  const wanted = useRef(0);
  /** None once the form is gone. */
  const latestBuild = useRef<typeof build>(undefined);
  useEffect(() => {
    latestBuild.current = build;
    return () => {
      latestBuild.current = undefined;
    };
  });
  const canSend = online && canCorrect;

  /** Gives what is to be sent; the failure is shown when that can't be told. */
  function make(wish: Wish): EngineeringDraft | undefined {
    const draft = build(wish);
    if (typeof draft !== 'string') return draft;
    setFailure({ text: draft });
    return undefined;
  }

  async function run(wish: Wish, draft: EngineeringDraft, step: Step) {
    const { checked, mayOverwrite = confirmOverwrite, keepsInput = false } = step;
    const group = typeof groupId === 'function' ? groupId(wish) : groupId;
    const asked = wanted.current;
    let state: State = step.state ?? review;
    let { dryRun } = step;
    setFailure(undefined);
    setIsSending(true);
    await correct(
      async (now) => {
        // Without the new one the service refuses what has changed since.
        if (now) state = await fetchEngineeringReview(session.sessionId).catch(() => state);
        // What was checked of another import has to be checked once more.
        dryRun ||= now !== undefined && checked !== undefined;
        const input = {
          expectedVersion: state.version,
          expectedModelHash: state.modelHash,
          dryRun,
          ...(group !== undefined && { groupId: group }),
          action: withOverwrite(draft, mayOverwrite),
        };
        return submitEngineeringAction(session.sessionId, input, state.history);
      },
      {
        onDone(answer, isLate) {
          if (!answer.dryRun) return take(wish, answer, keepsInput);
          const { impact } = answer;
          // Whoever has read of a failure since agrees once more.
          if (!isLate && dryRun && checked && JSON.stringify(impact) === JSON.stringify(checked)) {
            return run(wish, draft, { dryRun: false, checked, keepsInput, state });
          }
          if (isLate) setFailure(undefined);
          else if (asked === wanted.current) setHeld({ wish, action: draft, impact, state });
          return undefined;
        },
        onFailed: (error) => setFailure({ error }),
      },
    );
    setIsSending(false);
  }

  function take(wish: Wish, { session: next, review: nextReview, impact }: SavedAnswer, keepsInput: boolean) {
    setHeld(undefined);
    setFailure(undefined);
    // What was typed while the answer was under way isn't saved yet, nor is what stands in the form's place by now.
    const isTypedSince = JSON.stringify(latestBuild.current?.(wish)) !== JSON.stringify(build(wish));
    const staysOpen = keepsInput || isTypedSince;
    if (!staysOpen) setConfirmOverwrite(false);
    onApplied(next, nextReview, impact, staysOpen);
  }

  return {
    canSend,
    isBusy,
    /** What was asked for here is under way. */
    isSending,
    impact: held?.impact,
    /** What the impact shown was asked for. */
    heldWish: held?.wish,
    confirmOverwrite,
    setConfirmOverwrite,
    errorText: failure && ('text' in failure ? t(failure.text) : explain(failure.error)),
    /** Drops the impact: what was checked is no longer what the form says. */
    drop() {
      wanted.current += 1;
      setHeld(undefined);
    },
    /** What is typed beside an impact leaves it, unless that one can't be saved at all. */
    dropInvalid() {
      if (held && !held.impact.valid) setHeld(undefined);
    },
    forgetFailure: () => setFailure(undefined),
    fail: (error: unknown) => setFailure({ error }),

    async check(wish: Wish) {
      const draft = canSend && make(wish);
      if (draft) await run(wish, draft, { dryRun: true });
    },

    /** Checks something else than before: what was agreed to then doesn't count. */
    async checkAfresh(wish: Wish) {
      const draft = canSend && make(wish);
      if (!draft) return;
      setHeld(undefined);
      setConfirmOverwrite(false);
      await run(wish, draft, { dryRun: true, mayOverwrite: false });
    },

    /** Saves the checked action, with what doesn't shape its impact as the form has it by now. */
    async save(keepsInput = false) {
      if (!held || !canSend) return;
      const latest = make(held.wish);
      if (latest === undefined) return;
      const { wish, action, impact: checked, state } = held;
      // It was checked against another import: what it does there counts only if it does the same here.
      const isOutdated = state.version !== review.version || state.modelHash !== review.modelHash;
      const draft = isOutdated ? latest : withLateMembers(action, latest);
      await run(wish, draft, { dryRun: isOutdated, checked, keepsInput });
    },

    /** Saves without showing an impact first. */
    async saveAtOnce(wish: Wish, keepsInput = false) {
      const draft = canSend && make(wish);
      if (draft) await run(wish, draft, { dryRun: false, keepsInput });
    },
  };
}

const withoutOverwrite: readonly string[] = ['CONFIRM_REVIEW_GROUP', 'DEFER_GROUP', 'ADD_EVS'];

function withOverwrite(draft: EngineeringDraft, confirmOverwrite: boolean): EngineeringAction {
  const action = withoutOverwrite.includes(draft.kind) ? draft : { ...draft, confirmOverwrite };
  return action as EngineeringAction;
}

/** Members that can still be typed while the impact shows. */
const lateMembers = ['note', 'type', 'microductCount', 'microductDiameterMm', 'designLengthMeters'] as const;

function withLateMembers(checked: EngineeringDraft, latest: EngineeringDraft): EngineeringDraft {
  const late = Object.entries(latest).filter(([name]) => lateMembers.some((member) => member === name));
  return Object.assign({ ...checked }, Object.fromEntries(late));
}
