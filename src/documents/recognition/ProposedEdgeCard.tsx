import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import {
  PROPOSED_EDGE_STATES,
  type ProposedEdge,
  ProposedEdgeInput,
} from '../../core/contracts/recognition.ts';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { useVersionedForm } from '../../editing/useVersionedForm.ts';
import { VersionedForm } from '../../editing/VersionedForm.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { PageRegion } from '../viewer/PageRegion.ts';
import { ShowSourceButton } from '../workspace/ShowSourceButton.tsx';
import { AnalysisEntryPicker } from './AnalysisEntryPicker.tsx';
import { analysisPath } from './analysisPaths.ts';
import { entryLabel } from './entryLabel.ts';
import { nameReason } from './nameReason.ts';

interface Props {
  readonly projectId: string;
  readonly runId: string;
  readonly edge: ProposedEdge;
  readonly isEdited: boolean;
  readonly isOtherEdited: boolean;
  readonly onEdit: () => void;
  readonly onCancel: () => void;
  readonly onSaved: () => void;
  readonly onSource: (region: PageRegion) => void;
}

const looks = { NEW: '', CONFIRMED: 'completed', REJECTED: '', CONFLICT: 'blocked' } as const;

/** A connection that a run proposes between two of its entries. */
export function ProposedEdgeCard(props: Props) {
  const { edge, isEdited, isOtherEdited, onEdit, onSource } = props;
  const { t, tFirst } = useTexts();
  const { relationType, sourceEntry, targetEntry, reason, status } = edge;
  const { regionId, pageNumber, rectangle } = edge.data;
  const type = tFirst([`recognition.edgeTypes.${relationType}`]) ?? t('recognition.relationship');
  const ends = [sourceEntry, targetEntry].map((entry) => (entry ? entryLabel(entry) : '—'));
  return (
    <article className="stack proposed-edge" aria-label={`${type} ${ends.join(' → ')}`}>
      <div className="record-row">
        <div className="grow">
          <h2>{ends.join(' → ')}</h2>
          <small className="soft">
            {type} · {nameReason(reason)}
          </small>
        </div>
        <StatusBadge status={looks[status]} label={t(`documents.entryStatuses.${status}`)} />
        <ShowSourceButton
          pageNumber={pageNumber}
          onClick={() => onSource({ id: regionId, pageNumber, ...rectangle })}
        />
        {!isEdited && (
          <button type="button" disabled={isOtherEdited} onClick={onEdit}>
            {t('edit')}
          </button>
        )}
      </div>
      {isEdited && <EdgeForm {...props} />}
    </article>
  );
}

function EdgeForm({ projectId, runId, edge, onCancel, onSaved }: Props) {
  const { t } = useTexts();
  const write = useServerWrite('recognition');
  const { id, version, sourceEntryId, targetEntryId, status, sourceEntry, targetEntry } = edge;
  const form = useVersionedForm({
    values: { sourceEntryId, targetEntryId, status, reason: '' },
    version,
    contract: ProposedEdgeInput,
    write,
    send: (body, then) => {
      const path = joinPaths(analysisPath(projectId, runId), apiPath`/edges/${id}`);
      write.mutate(serverWrite<ProposedEdgeInput>('PATCH', path, body), then);
    },
    onSaved,
    keptOnReload: ['reason'],
  });
  const shared = { projectId, runId };
  return (
    <VersionedForm form={form} onCancel={onCancel}>
      <AnalysisEntryPicker
        {...shared}
        title={t('recognition.source')}
        value={form.values.sourceEntryId}
        onChange={(chosen) => form.change({ sourceEntryId: chosen })}
        fallback={sourceEntry}
      />
      <AnalysisEntryPicker
        {...shared}
        title={t('recognition.target')}
        value={form.values.targetEntryId}
        onChange={(chosen) => form.change({ targetEntryId: chosen })}
        fallback={targetEntry}
      />
      <label>
        {t('status')}
        <select {...form.text('status')}>
          {PROPOSED_EDGE_STATES.map((state) => (
            <option key={state} value={state}>
              {t(`documents.entryStatuses.${state}`)}
            </option>
          ))}
        </select>
      </label>
      <label>
        {t('editing.reason')}
        <textarea {...form.text('reason')} rows={2} maxLength={4000} required />
      </label>
    </VersionedForm>
  );
}
