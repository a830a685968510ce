import { useContext, useEffect, useRef, useState } from 'react';
import type { EngineeringAction, EngineeringDraft } from '../../core/contracts/engineeringActions.ts';
import type {
  ActionImpact,
  EngineeringAnswer,
  EngineeringReview,
} from '../../core/contracts/engineeringReview.ts';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { InputScopeContext } from '../shared/InputScopeContext.ts';
import { useCorrector } from '../wizard/CorrectorContext.ts';
import { fetchEngineeringReview, submitEngineeringAction } from '../wizard/engineeringClient.ts';
import { importErrorText } from '../wizard/importErrorText.ts';
import type { EditorProps } from './EditorProps.ts';

interface Held<Wish> {
  readonly wish: Wish;
  readonly action: EngineeringDraft;
  readonly impact: ActionImpact;
  /** The review that the action was checked against. */
  readonly state: State;
}

/** The review that an action is based on. The version is needed because confirmations don't change the hash. */
type State = Pick<EngineeringReview, 'version' | 'modelHash' | 'history'>;

interface Step {
  readonly dryRun: boolean;
  /** The impact that the user has agreed to. */
  readonly checked?: ActionImpact;
  readonly mayOverwrite?: boolean;
  readonly keepsInput?: boolean;
  readonly state?: State;
}

type SavedAnswer = Extract<EngineeringAnswer, { dryRun: false }>;

type Failure = { readonly text: TextKey } | { readonly error: unknown };

interface Options<Wish> extends Pick<EditorProps, 'session' | 'review' | 'online' | 'onApplied'> {
  /** The task that the action belongs to, which may depend on the wish. */
  readonly groupId?: string | undefined | ((wish: Wish) => string | undefined);
  /**
   * Returns the action for a wish, from the form's current input, or the key of the text that says what is missing.
   */
  readonly build: (wish: Wish) => EngineeringDraft | TextKey;
  /**
   * Discards the input that the action contains, unless the user has changed it since. Only called if the import
   * was left while the action was being saved: otherwise, the input is discarded when the form closes.
   */
  readonly forgetSent: (wish: Wish) => unknown;
  readonly explain?: (error: unknown) => string;
}

export type EngineeringWork<Wish> = ReturnType<typeof useEngineeringAction<Wish>>;

/**
 * Changes an import from the engineering review: `check` fetches the impact of an action, `save` carries out the
 * checked action. `Wish` tells the actions of an editor apart, if it has several.
 */
export function useEngineeringAction<Wish = void>(options: Options<Wish>) {
  const {
    session,
    review,
    online,
    groupId,
    onApplied,
    build,
    forgetSent,
    explain = importErrorText,
  } = options;
  const { t } = useTexts();
  const { isBusy, canCorrect, correct } = useCorrector();
  const { isLeaving } = useContext(InputScopeContext);
  const [held, setHeld] = useState<Held<Wish>>();
  /** Identifies the wish for which the user has agreed to overwrite confirmed data. */
  const [agreedWish, setAgreedWish] = useState<string>();
  const [failure, setFailure] = useState<Failure>();
  const [isSending, setIsSending] = useState(false);
  /** Incremented whenever the user changes the input, so that the answer to an earlier check is ignored. */
  const wanted = useRef(0);
  /** Undefined once the form has been closed. */
  const latestBuild = useRef<typeof build>(undefined);
  useEffect(() => {
    latestBuild.current = build;
    return () => {
      latestBuild.current = undefined;
    };
  });
  const canSend = online && canCorrect;
  const hasAgreedTo = (wish: Wish) => agreedWish === identify(wish);

  /** Returns the action to send. If something is missing, it shows the text for that and returns undefined. */
  function make(wish: Wish): EngineeringDraft | undefined {
    const draft = build(wish);
    if (typeof draft !== 'string') return draft;
    setFailure({ text: draft });
    return undefined;
  }

  async function run(wish: Wish, draft: EngineeringDraft, step: Step) {
    const { checked, mayOverwrite = hasAgreedTo(wish), keepsInput = false } = step;
    const group = typeof groupId === 'function' ? groupId(wish) : groupId;
    const asked = wanted.current;
    let state: State = step.state ?? review;
    let { dryRun } = step;
    setFailure(undefined);
    setIsSending(true);
    await correct(
      async (now) => {
        // The import has changed, and the service refuses an action that is based on an old review.
        if (now) state = await fetchEngineeringReview(session.sessionId).catch(() => state);
        // An impact that was checked against the previous state has to be checked again.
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
          if (!answer.dryRun) return isLeaving.current ? forgetSent(wish) : take(wish, answer, keepsInput);
          const { impact } = answer;
          // If the impact is still the one that the user has agreed to, the action is saved without asking again. A
          // late answer follows an error message, so the user has to agree again.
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
    setAgreedWish(undefined);
    // The editor stays open if the user has typed since the request was sent, or has opened another form.
    const isTypedSince = JSON.stringify(latestBuild.current?.(wish)) !== JSON.stringify(build(wish));
    onApplied(next, nextReview, impact, keepsInput || isTypedSince);
  }

  return {
    canSend,
    isBusy,
    /** Whether a request from this form is in flight. */
    isSending,
    impact: held?.impact,
    /** The wish that the shown impact belongs to. */
    heldWish: held?.wish,
    /** Whether the user has agreed that the action of the shown impact overwrites confirmed data. */
    confirmOverwrite: held !== undefined && hasAgreedTo(held.wish),
    setConfirmOverwrite: (isConfirmed: boolean) =>
      setAgreedWish(held && isConfirmed ? identify(held.wish) : undefined),
    errorText: failure && ('text' in failure ? t(failure.text) : explain(failure.error)),
    /** Discards the impact, because the input that it depends on has changed. */
    drop() {
      wanted.current += 1;
      setHeld(undefined);
    },
    /** Discards only an impact that can't be saved. A valid one doesn't depend on the input that has changed. */
    dropInvalid() {
      if (held && !held.impact.valid) setHeld(undefined);
    },
    forgetFailure: () => setFailure(undefined),
    fail: (error: unknown) => setFailure({ error }),

    async check(wish: Wish) {
      const draft = canSend && make(wish);
      if (draft) await run(wish, draft, { dryRun: true });
    },

    /** Checks a different action, for which the user hasn't yet agreed to overwrite confirmed data. */
    async checkAfresh(wish: Wish) {
      const draft = canSend && make(wish);
      if (!draft) return;
      setHeld(undefined);
      setAgreedWish(undefined);
      await run(wish, draft, { dryRun: true, mayOverwrite: false });
    },

    /** Saves the checked action, with the current input of the fields that its impact doesn't depend on. */
    async save(keepsInput = false) {
      if (!held || !canSend) return;
      const latest = make(held.wish);
      if (latest === undefined) return;
      const { wish, action, impact: checked, state } = held;
      // The import has changed since the check. The action is saved only if its impact is still the same.
      const isOutdated = state.version !== review.version || state.modelHash !== review.modelHash;
      const draft = isOutdated ? latest : withLateMembers(action, latest);
      await run(wish, draft, { dryRun: isOutdated, checked, keepsInput });
    },

    /** Saves without showing the impact first. */
    async saveAtOnce(wish: Wish, keepsInput = false) {
      const draft = canSend && make(wish);
      if (draft) await run(wish, draft, { dryRun: false, keepsInput });
    },
  };
}

/** Returns the same text for equal wishes. */
function identify(wish: unknown): string {
  return JSON.stringify([wish]);
}

const withoutOverwrite: readonly string[] = ['CONFIRM_REVIEW_GROUP', 'DEFER_GROUP', 'ADD_EVS'];

function withOverwrite(draft: EngineeringDraft, confirmOverwrite: boolean): EngineeringAction {
  const action = withoutOverwrite.includes(draft.kind) ? draft : { ...draft, confirmOverwrite };
  return action as EngineeringAction;
}

/** Fields that the user can still change while the impact is shown. */
const lateMembers = ['note', 'type', 'microductCount', 'microductDiameterMm', 'designLengthMeters'] as const;

function withLateMembers(checked: EngineeringDraft, latest: EngineeringDraft): EngineeringDraft {
  const late = Object.entries(latest).filter(([name]) => lateMembers.some((member) => member === name));
  return Object.assign({ ...checked }, Object.fromEntries(late));
}
