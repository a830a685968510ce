import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import { EditResult, TechnicalPreview, type TechnicalPreviewInput } from '../../core/contracts/editing.ts';
import { readAnswer, tryAnswer } from '../../core/contracts/readAnswer.ts';
import type { CreatedRecord } from '../forms/CreatedNote.tsx';
import { useKeptInput } from '../forms/useKeptInput.ts';
import { canRepeat } from '../writing/canRepeat.ts';
import { useServerWrite } from '../writing/useServerWrite.ts';
import {
  beginEdit,
  continueEdit,
  type EditForm,
  type EditMode,
  isEdited,
  listChanges,
  listProblems,
  typedSince,
} from './editForm.ts';
import { type EditedObject, editInfoQuery } from './editObject.ts';
import {
  applyCorrection,
  previewCorrection,
  reviewReport,
  writeMetadata,
  writeReport,
} from './editWrites.ts';

/** The effects of a technical change, with the request that they belong to. */
export interface Previewed {
  readonly asked: TechnicalPreviewInput;
  readonly answer: TechnicalPreview;
}

/** The logic of the edit dialog: fetches the object, keeps the typed input and sends it. */
export function useEditForm(object: EditedObject, asked: EditMode, onSaved: (result: EditResult) => void) {
  const [opening, setOpening] = useState(() => openAs(asked));
  const query = useQuery(editInfoQuery(object, opening.id));
  const info = query.data;
  const [typed, setTyped, forgetSent, forgetTyped] = useKeptInput<EditForm | undefined>(
    `edit:${object.kind}/${object.id}/${opening.mode}`,
    () => undefined,
    (kept) => kept !== undefined && isEdited(kept),
  );
  const [preview, setPreview] = useState<Previewed>();
  const [wasSent, setWasSent] = useState(false);
  const [reported, setReported] = useState<CreatedRecord>();
  const save = useServerWrite('correction');
  const ask = useServerWrite('preview');

  const isReady = info !== undefined || opening.mode === 'report';
  const form = isReady
    ? continueEdit(typed, beginEdit(object.kind, opening.mode, info?.row, info?.fields ?? []))
    : undefined;

  function open(mode: EditMode) {
    forgetTyped();
    setOpening(openAs(mode));
    setPreview(undefined);
    setWasSent(false);
    setReported(undefined);
    save.reset();
    ask.reset();
  }

  function change(next: EditForm) {
    setTyped(next);
    setPreview(undefined);
    // Stops waiting for a lost preview, since it would show the effects of the previous input.
    if (ask.error) ask.reset();
  }

  function send(write: ServerWrite) {
    const isCreation = form?.mode === 'report';
    const createdName = isCreation ? nameReport(form) : undefined;
    ask.reset();
    setReported(undefined);
    save.mutate(write, {
      isCreation,
      createdName,
      onStored() {
        if (!form || forgetSent()) return true;
        // What was typed since is another report, or a change of the saved values.
        if (isCreation) {
          setReported({ name: createdName });
          return false;
        }
        let rest: EditForm | undefined;
        setTyped((current) => {
          rest = current && typedSince(current, form);
          return rest;
        });
        return rest === undefined;
      },
      onSuccess: (answer) => onSaved(tryAnswer(EditResult, answer).data ?? {}),
    });
  }

  /** Clears the error of a refused save. If the outcome is unknown, the search for the lost write must continue. */
  function forgetRefusal() {
    if (!canRepeat(save.error)) save.reset();
  }

  function submit() {
    if (!form || preview || save.isPending || ask.isPending) return;
    setWasSent(true);
    if (listProblems(form).length > 0) return;
    if (form.mode === 'report') send(writeReport(object, form));
    if (form.mode === 'metadata') send(writeMetadata(object, form));
    if (form.mode !== 'technical') return;
    const input = readTechnical(form);
    forgetRefusal();
    ask.mutate(previewCorrection(object, input), {
      onSuccess: (answer) => setPreview({ asked: input, answer: readAnswer(TechnicalPreview, answer) }),
    });
  }

  function confirm() {
    if (preview) send(applyCorrection(object, opening.id, preview.asked, preview.answer.token));
  }

  return {
    query,
    info,
    form,
    mode: form?.mode ?? opening.mode,
    preview,
    reported,
    isUnsaved: form !== undefined && isEdited(form),
    isBusy: save.isPending || ask.isPending,
    error: save.error ?? ask.error,
    problems: wasSent && form ? listProblems(form) : [],
    change,
    submit,
    confirm,
    markReviewed: (reportId: string) => send(reviewReport(object, reportId)),
    open,
    backToForm() {
      setPreview(undefined);
      forgetRefusal();
    },
  };
}

function nameReport({ values }: EditForm): string {
  return [values.incorrect, values.suggested, values.comment].find(Boolean)?.toString() ?? '';
}

/**
 * A new id makes the form fetch the object again, so that it begins with current values. A report contains none of
 * these and doesn't wait for them.
 */
function openAs(mode: EditMode) {
  return { mode, id: mode === 'report' ? undefined : crypto.randomUUID() };
}

function readTechnical(form: EditForm): TechnicalPreviewInput {
  return {
    version: form.version,
    changes: listChanges(form),
    reason: form.reason.trim(),
    sourceCorrection: form.isSourceCorrection,
  };
}
