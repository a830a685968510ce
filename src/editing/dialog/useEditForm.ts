import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchIn } from '../../core/api/findWritten.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import {
  EditResult,
  type ErrorReportInput,
  type ObjectEditInput,
  type ReportReviewInput,
  type TechnicalApplyInput,
  TechnicalPreview,
  type TechnicalPreviewInput,
} from '../../core/contracts/editing.ts';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import { useServerWrite } from '../useServerWrite.ts';
import {
  asksForReason,
  beginEdit,
  canSend,
  type EditForm,
  type EditMode,
  isEdited,
  listChanges,
} from './editForm.ts';
import { type EditedObject, editInfoQuery, editPath } from './editObject.ts';
import { readHistory } from './readHistory.ts';

/** What a technical change would do, and what exactly was asked. */
export interface Previewed {
  readonly asked: TechnicalPreviewInput;
  readonly answer: TechnicalPreview;
}

/** The work of the edit dialog: reads the object, keeps what is typed, sends it. */
export function useEditForm(object: EditedObject, asked: EditMode, onSaved: (result: EditResult) => void) {
  const [opening, setOpening] = useState(() => openAs(asked));
  const query = useQuery(editInfoQuery(object, opening.id));
  const [form, setForm] = useState<EditForm>();
  const [preview, setPreview] = useState<Previewed>();
  const [wasSent, setWasSent] = useState(false);
  const save = useServerWrite('correction');
  const ask = useServerWrite('preview');
  const info = query.data;

  // Begun once: what is read again later mustn't replace what somebody types.
  if (!form && (info || opening.mode === 'report')) {
    setForm(beginEdit(object.kind, opening.mode, info?.row, info?.fields ?? []));
  }
  const isUnsaved = form !== undefined && isEdited(form);
  useDirtyFlag(`${object.kind}/${object.id}`, isUnsaved);

  function open(mode: EditMode) {
    setOpening(openAs(mode));
    setForm(undefined);
    setPreview(undefined);
    setWasSent(false);
    save.reset();
    ask.reset();
  }

  function change(next: EditForm) {
    setForm(next);
    setPreview(undefined);
  }

  function send(write: ServerWrite) {
    ask.reset();
    save.mutate(write, { onSuccess: (answer) => onSaved(EditResult.catch({}).parse(answer)) });
  }

  function submit() {
    if (!form || preview || save.isPending || ask.isPending) return;
    setWasSent(true);
    if (!canSend(form)) return;
    if (form.mode === 'report') send(writeReport(object, form));
    if (form.mode === 'metadata') send(writeMetadata(object, form));
    if (form.mode !== 'technical') return;
    const input = readTechnical(form);
    save.reset();
    ask.mutate(
      serverWrite<TechnicalPreviewInput>('POST', joinPaths(editPath(object), apiPath`/preview`), input),
      {
        onSuccess: (answer) => setPreview({ asked: input, answer: TechnicalPreview.parse(answer) }),
      },
    );
  }

  function confirm() {
    if (!preview) return;
    const body = { ...preview.asked, token: preview.answer.token, confirmed: true } as const;
    send(serverWrite<TechnicalApplyInput>('POST', joinPaths(editPath(object), apiPath`/apply`), body));
  }

  function markReviewed(reportId: string) {
    const path = joinPaths(editPath(object), apiPath`/reports/${reportId}/review`);
    send(serverWrite<ReportReviewInput>('POST', path, { version: 0, note: '' }));
  }

  return {
    query,
    info,
    form,
    mode: form?.mode ?? opening.mode,
    preview,
    isUnsaved,
    isBusy: save.isPending || ask.isPending,
    error: save.error ?? ask.error,
    hasProblem: wasSent && form !== undefined && !canSend(form),
    change,
    submit,
    confirm,
    markReviewed,
    open,
    backToForm() {
      setPreview(undefined);
      save.reset();
    },
  };
}

/** A form begins with what the server has now. A report says nothing of that, and doesn't wait for it. */
function openAs(mode: EditMode) {
  return { mode, id: mode === 'report' ? undefined : crypto.randomUUID() };
}

function writeMetadata(object: EditedObject, form: EditForm): ServerWrite {
  return serverWrite<ObjectEditInput>('PATCH', editPath(object), {
    version: form.version,
    changes: listChanges(form),
    sourceCorrection: form.isSourceCorrection,
    ...(asksForReason(form) && { reason: form.reason.trim() }),
  });
}

function readTechnical(form: EditForm): TechnicalPreviewInput {
  return {
    version: form.version,
    changes: listChanges(form),
    reason: form.reason.trim(),
    sourceCorrection: form.isSourceCorrection,
  };
}

/** Sent again after a lost answer, it finds the report that is there already. */
function writeReport(object: EditedObject, { values }: EditForm): ServerWrite {
  const text = (name: string) => String(values[name] ?? '').trim();
  const input = {
    field: text('field'),
    incorrect: text('incorrect'),
    suggested: text('suggested'),
    comment: text('comment'),
  };
  const search = searchIn(editInfoQuery(object), (now, before) =>
    readHistory(object, now).find(
      ({ id, report }) =>
        JSON.stringify(report) === JSON.stringify(input) && !before.history.some((entry) => entry.id === id),
    ),
  );
  return serverWrite<ErrorReportInput>('POST', joinPaths(editPath(object), apiPath`/reports`), input, search);
}
