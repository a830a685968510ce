import { type ReactNode, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { ApiError } from '../../core/api/ApiError.ts';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import type { Version } from '../../core/contracts/fields.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { openInvalidFolds } from '../../core/ui/openInvalidFolds.ts';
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
  /** The plan version for which the lines are valid. Absent if they are valid for any version. */
  readonly version?: Version;
  /** Called with the plan's version when saving, since another tool may have changed the draft after the check. */
  readonly write: (version: Version) => ServerWrite;
}

interface Props<Input> {
  /** Identifies the tool to the guard that asks before unsaved input is lost. */
  readonly name: string;
  /** Everything that the preview depends on. A new object discards the preview and the error. */
  readonly input: Input;
  /** Whether there is typed input that would be lost. */
  readonly isEdited: boolean;
  /** The plan's version. */
  readonly version: Version;
  /** Throws an `ApiError` if the input can't be saved. */
  readonly check: (input: Input) => RangePreview | Promise<RangePreview>;
  readonly write: ServerWriting;
  readonly checkLabel?: string;
  readonly saveLabel: string;
  /** Hint below the save button. */
  readonly note?: string;
  /** The function of the same name from `useRangeInput`. */
  readonly forgetSent: () => void;
  /** The input fields. */
  readonly children: ReactNode;
}

interface Outcome<Input> {
  readonly input: Input;
  readonly preview?: RangePreview | undefined;
  readonly error?: unknown;
  /**
   * Whether the error comes from saving. The current error of `write` is then shown, since it changes when more is
   * known about a lost answer.
   */
  readonly wasSaved?: boolean;
}

/** Form for many splices or reserves at once. It shows a preview, and saves it once the user has confirmed it. */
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
    if (form.current && missing) {
      openInvalidFolds(form.current);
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
      // After a refusal, the preview is removed, because the data that it is based on has changed.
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

/** Moves the focus to the preview that the user has just requested. */
function takeFocus(preview: HTMLElement | null) {
  preview?.focus();
}
