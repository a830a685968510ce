import { type ReactNode, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { ApiError } from '../../core/api/ApiError.ts';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import type { Version } from '../../core/contracts/fields.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { takeLostFocus } from '../../core/ui/takeLostFocus.ts';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import { useReturningFocus } from '../../core/ui/useReturningFocus.ts';
import { canRepeat } from '../../editing/writing/canRepeat.ts';
import type { ServerWriting } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import './ranges.css';

/** What would be saved, line by line. */
export interface RangePreview {
  readonly title?: string;
  readonly lines: readonly string[];
  /** Of the plan, where the lines hold for no other one. */
  readonly version?: Version;
  /** Takes the plan's version at the moment of saving: another tool of the draft may have raised it. */
  readonly write: (version: Version) => ServerWrite;
}

interface Props<Input> {
  /** Names the tool to the guard of unsaved changes. */
  readonly name: string;
  /** All that the preview depends on. Another object drops it, with whatever went wrong. */
  readonly input: Input;
  /** Whether something is typed that would be lost. */
  readonly isEdited: boolean;
  /** Of the plan. */
  readonly version: Version;
  /** Throws an `ApiError` where the input can't be saved. */
  readonly check: (input: Input) => RangePreview | Promise<RangePreview>;
  readonly write: ServerWriting;
  readonly checkLabel?: string;
  readonly saveLabel: string;
  /** What there is to know before saving. */
  readonly note?: string;
  /** What `useRangeInput` gives for that. */
  readonly forgetSent: () => void;
  /** The fields. */
  readonly children: ReactNode;
}

interface Outcome<Input> {
  readonly input: Input;
  readonly preview?: RangePreview | undefined;
  readonly error?: unknown;
  /** Then the write tells more as time goes by. */
  readonly wasSaved?: boolean;
}

/** A form for many splices or reserves at once: it shows what they would be, and saves them when that is confirmed. */
export function RangeTool<Input>(props: Props<Input>) {
  const { name, input, isEdited, version, check, write, saveLabel, note, forgetSent, children } = props;
  const { t } = useTexts();
  const { checkLabel = t('manualPlanning.preview') } = props;
  const form = useRef<HTMLFormElement>(null);
  const checkButton = useRef<HTMLButtonElement>(null);
  const [isChecking, setIsChecking] = useState(false);
  const [outcome, setOutcome] = useState<Outcome<Input>>();
  const { preview: lastPreview, error, wasSaved } = outcome?.input === input ? outcome : {};
  const preview = (lastPreview?.version ?? version) === version ? lastPreview : undefined;
  const isBusy = isChecking || write.isPending;
  useDirtyFlag(name, isEdited || isBusy);
  useReturningFocus(form, isBusy);

  async function showPreview() {
    const missing = form.current?.querySelector<HTMLElement>(':is(input, select):invalid');
    if (missing) {
      missing.focus();
      setOutcome({ input, error: new ApiError(400, 'VALIDATION_ERROR') });
      return;
    }
    setIsChecking(true);
    try {
      setOutcome({ input, preview: await check(input) });
    } catch (failure) {
      setOutcome({ input, error: failure });
    } finally {
      setIsChecking(false);
    }
  }

  function save({ write: prepare }: RangePreview) {
    write.mutate(prepare(version), {
      onStored: () => flushSync(forgetSent),
      onSuccess: () => takeLostFocus(checkButton.current),
      // What was refused rests on something that has changed: it has to be looked at anew.
      onError: (failure) =>
        setOutcome({
          input,
          error: failure,
          wasSaved: true,
          preview: canRepeat(failure) ? preview : undefined,
        }),
    });
  }

  return (
    <form
      ref={form}
      className="stack"
      noValidate
      inert={isBusy}
      aria-busy={isBusy}
      onSubmit={(event) => {
        event.preventDefault();
        void showPreview();
      }}
    >
      <div className="fields">{children}</div>
      <ErrorAlert error={(wasSaved && write.error) || error} ownTexts="manualPlanning.errors" />
      {write.isSuccess && !isEdited && (
        <p role="status" className="done-note">
          {t('saved')}
        </p>
      )}
      <button ref={checkButton} type="submit">
        {checkLabel}
      </button>
      {preview && (
        <section
          ref={takeFocus}
          tabIndex={-1}
          className="range-preview"
          aria-label={t('manualPlanning.preview')}
        >
          {preview.title && <h3>{preview.title}</h3>}
          <ul>
            {preview.lines.map((line) => (
              <li key={line}>{line}</li>
            ))}
          </ul>
          <button type="button" className="primary" onClick={() => save(preview)}>
            {write.isPending ? t('saving') : saveLabel}
          </button>
          {note && <p className="soft">{note}</p>}
        </section>
      )}
    </form>
  );
}

/** Whoever asked for the preview reads on there. */
function takeFocus(preview: HTMLElement | null) {
  preview?.focus();
}
