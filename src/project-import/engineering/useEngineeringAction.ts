import { useEffect, useRef, useState } from 'react';
import type { EngineeringAction, EngineeringDraft } from '../../core/contracts/engineeringActions.ts';
import type { ActionImpact, EngineeringAnswer } from '../../core/contracts/engineeringReview.ts';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useCorrector } from '../wizard/CorrectorContext.ts';
import { submitEngineeringAction } from '../wizard/engineeringClient.ts';
import { importErrorText } from '../wizard/importErrorText.ts';
import type { EditorProps } from './EditorProps.ts';

interface Held<Wish> {
  readonly wish: Wish;
  readonly action: EngineeringDraft;
  readonly impact: ActionImpact;
  /** Of the import that it was checked against. The hash says nothing of what was merely confirmed since. */
  readonly version: number;
  readonly modelHash: string;
}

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
  const { isBusy, correct } = useCorrector();
  const [held, setHeld] = useState<Held<Wish>>();
  const [confirmOverwrite, setConfirmOverwrite] = useState(false);
  const [failure, setFailure] = useState<Failure>();
  const [isSending, setIsSending] = useState(false);
  /** Rises whenever the form asks for something else, also while a check is under way. */
  const wanted = useRef(0);
  const latestBuild = useRef(build);
  useEffect(() => {
    latestBuild.current = build;
  });
  // What was read before the import's last change can't be acted upon. It can also be newer than the session.
  const canSend = online && !isBusy && review.version >= session.version;

  async function submit(
    wish: Wish,
    draft: EngineeringDraft,
    dryRun: boolean,
    { keepsInput = false, mayOverwrite = confirmOverwrite } = {},
  ) {
    const group = typeof groupId === 'function' ? groupId(wish) : groupId;
    const answer = await submitEngineeringAction(session.sessionId, {
      expectedVersion: review.version,
      expectedModelHash: review.modelHash,
      dryRun,
      ...(group !== undefined && { groupId: group }),
      action: withOverwrite(draft, mayOverwrite),
    });
    if (!answer.dryRun) {
      setHeld(undefined);
      // What was typed while the answer was under way isn't saved yet.
      const isTypedSince = JSON.stringify(latestBuild.current(wish)) !== JSON.stringify(build(wish));
      onApplied(answer.session, answer.review, answer.impact, keepsInput || isTypedSince);
    }
    return answer;
  }

  /** Gives what is to be sent; the failure is shown when that can't be told. */
  function make(wish: Wish): EngineeringDraft | undefined {
    const draft = build(wish);
    if (typeof draft !== 'string') return draft;
    setFailure({ text: draft });
    return undefined;
  }

  async function run(wish: Wish, draft: EngineeringDraft, send: () => Promise<EngineeringAnswer>) {
    setFailure(undefined);
    setIsSending(true);
    const asked = wanted.current;
    const outcome = await correct(send);
    setIsSending(false);
    if (outcome === undefined) return;
    if (!outcome.isDone) return setFailure({ error: outcome.error });
    const { answer } = outcome;
    if (answer.dryRun && asked === wanted.current) {
      const { version, modelHash } = review;
      setHeld({ wish, action: draft, impact: answer.impact, version, modelHash });
    }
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
    forgetFailure: () => setFailure(undefined),
    fail: (error: unknown) => setFailure({ error }),

    async check(wish: Wish) {
      const draft = canSend && make(wish);
      if (draft) await run(wish, draft, () => submit(wish, draft, true));
    },

    /** Checks something else than before: what was agreed to then doesn't count. */
    async checkAfresh(wish: Wish) {
      const draft = canSend && make(wish);
      if (!draft) return;
      setHeld(undefined);
      setConfirmOverwrite(false);
      await run(wish, draft, () => submit(wish, draft, true, { mayOverwrite: false }));
    },

    /** Saves the checked action, with what doesn't shape its impact as the form has it by now. */
    async save(keepsInput = false) {
      if (!held || !canSend) return;
      const latest = make(held.wish);
      if (latest === undefined) return;
      if (held.version === review.version && held.modelHash === review.modelHash) {
        const draft = withLateMembers(held.action, latest);
        return run(held.wish, draft, () => submit(held.wish, draft, false, { keepsInput }));
      }
      // It was checked against another import: what it does there counts only if it does the same here.
      await run(held.wish, latest, async () => {
        const again = await submit(held.wish, latest, true);
        const isSame = JSON.stringify(again.impact) === JSON.stringify(held.impact);
        return again.dryRun && isSame ? submit(held.wish, latest, false, { keepsInput }) : again;
      });
    },

    /** Saves without showing an impact first. */
    async saveAtOnce(wish: Wish, keepsInput = false) {
      const draft = canSend && make(wish);
      if (draft) await run(wish, draft, () => submit(wish, draft, false, { keepsInput }));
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
