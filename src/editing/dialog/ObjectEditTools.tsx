import { useQuery } from '@tanstack/react-query';
import { Flag, History, Pencil } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { repeatAfterFailure } from '../../core/api/readQuery.ts';
import type { EditResult } from '../../core/contracts/editing.ts';
import type { EntityKind } from '../../core/contracts/enumerations.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { objectRoute } from '../objectRoute.ts';
import { ObjectSourceLinks } from '../sources/ObjectSourceLinks.tsx';
import './dialog.css';
import { EditDialog } from './EditDialog.tsx';
import type { EditMode } from './editForm.ts';
import { editInfoQuery } from './editObject.ts';
import { ObjectNotes } from './ObjectNotes.tsx';
import { useEditRequests } from './useEditRequests.ts';

interface Props {
  readonly projectId: string;
  readonly kind: EntityKind;
  readonly id: string;
  /** Name of the object, for the edit button and the title of the dialog. */
  readonly label?: string;
  readonly canEdit?: boolean;
  /** Whether to omit the object's note, because the page shows it already. */
  readonly withoutNote?: boolean;
}

/**
 * The kinds whose notes and pending corrections are always shown. Pages contain many objects of the other kinds,
 * and each would need a request.
 */
const notedKinds: readonly EntityKind[] = [
  'Project',
  'Kvz',
  'Schacht',
  'Muffe',
  'Pop',
  'Evs',
  'CableConnection',
  'MicroductBundle',
];

const editTexts: Partial<Readonly<Record<EntityKind, 'editing.editPlan' | 'editing.editEvs'>>> = {
  SplicePlan: 'editing.editPlan',
  Evs: 'editing.editEvs',
};

const onlyTechnical: readonly EntityKind[] = ['SpliceAssignment', 'SpliceProposal'];

/** The tools of an object: buttons for its edit dialog, error reports and history, with its sources and notes. */
export function ObjectEditTools(props: Props) {
  // If the page shows another object, the key closes the dialog of the previous one.
  return <Tools key={`${props.kind}/${props.id}`} {...props} />;
}

function Tools({ projectId, kind, id, label, canEdit = false, withoutNote = false }: Props) {
  const { t } = useTexts();
  const object = { projectId, kind, id };
  const [mode, setMode] = useState<EditMode>();
  const [result, setResult] = useState<EditResult>();
  const isNoted = notedKinds.includes(kind) || (kind === 'SplicePlan' && canEdit);
  const { data: info } = useQuery({
    ...editInfoQuery(object),
    enabled: isNoted,
    refetchInterval: repeatAfterFailure,
  });
  useEditRequests(object, setMode);

  const editText = t(editTexts[kind] ?? 'edit');
  const revisionId = result?.revisionId;
  return (
    <section className="edit-tools">
      <div className="edit-buttons">
        {canEdit && (
          <button
            type="button"
            onClick={() => setMode(onlyTechnical.includes(kind) ? 'technical' : 'metadata')}
          >
            <Pencil size={18} aria-hidden />
            {label ? `${editText} · ${label}` : editText}
          </button>
        )}
        <button type="button" onClick={() => setMode('report')}>
          <Flag size={18} aria-hidden />
          {t('editing.report')}
        </button>
        <button type="button" onClick={() => setMode('history')}>
          <History size={18} aria-hidden />
          {t('editing.history')}
        </button>
        {info?.manual && <span className="badge">{t('editing.manual')}</span>}
      </div>
      <ObjectSourceLinks projectId={projectId} kind={kind} id={id} />
      {info && <ObjectNotes info={info} withoutNote={withoutNote} />}
      {revisionId && (
        <p role="status" className="done-note">
          {t('editing.revisionCreated')}{' '}
          <Link to={objectRoute(projectId, { ...result.row, kind: 'SplicePlan', id: revisionId })}>
            {t('editing.openRevision')}
          </Link>
        </p>
      )}
      {mode && (
        <EditDialog
          object={object}
          label={label}
          asked={mode}
          onSaved={setResult}
          onClose={() => setMode(undefined)}
        />
      )}
    </section>
  );
}
