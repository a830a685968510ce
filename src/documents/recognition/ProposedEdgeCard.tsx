import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import {
  PROPOSED_EDGE_STATES,
  type ProposedEdge,
  ProposedEdgeInput,
} from '../../core/contracts/recognition.ts';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { useFocusOnMount } from '../../core/ui/useFocusOnMount.ts';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { PageRegion } from '../viewer/PageRegion.ts';
import { analysisPath } from '../workspace/analysisPath.ts';
import { ReviewRow } from '../workspace/ReviewRow.tsx';
import { ShowSourceButton } from '../workspace/ShowSourceButton.tsx';
import { AnalysisEntryPicker } from './AnalysisEntryPicker.tsx';
import type { edgesQuery } from './edgesQuery.ts';
import { entryLabel } from './entryLabel.ts';
import { locateEdge } from './listRegions.ts';
import { nameReason } from './nameReason.ts';

interface Props {
  readonly projectId: string;
  readonly runId: string;
  /** The query for the page of the list that contains the connection. */
  readonly list: ReturnType<typeof edgesQuery>;
  readonly edge: ProposedEdge;
  readonly isOpen: boolean;
  /** Whether a connection is being edited: this one if it is open, otherwise another. */
  readonly isEditing: boolean;
  readonly onToggle: () => void;
  readonly onEditing: (isEditing: boolean) => void;
  readonly onCancel: () => void;
  readonly onSource: (region: PageRegion) => void;
}

/** A connection that an analysis proposes between two of its entries. */
export function ProposedEdgeCard(props: Props) {
  const { edge, isOpen, isEditing, onToggle, onEditing, onSource } = props;
  const { t, tFirst } = useTexts();
  const { relationType, sourceEntry, targetEntry, reason, status } = edge;
  const type = tFirst([`recognition.edgeTypes.${relationType}`]) ?? t('recognition.relationship');
  const ends = [sourceEntry, targetEntry].map((entry) => (entry ? entryLabel(entry) : '—'));
  return (
    <ReviewRow
      title={ends.join(' → ')}
      note={`${type} · ${nameReason(reason)}`}
      state={status}
      stateLabel={t(`documents.entryStatuses.${status}`)}
      isOpen={isOpen}
      isDisabled={isEditing}
      onToggle={onToggle}
    >
      <div className="actions">
        <ShowSourceButton pageNumber={edge.data.pageNumber} onClick={() => onSource(locateEdge(edge))} />
        <div hidden={isEditing}>
          <button type="button" onClick={() => onEditing(true)}>
            {t('edit')}
          </button>
        </div>
      </div>
      {isEditing && <EdgeForm {...props} />}
    </ReviewRow>
  );
}

function EdgeForm({ projectId, runId, list, edge, onEditing, onCancel }: Props) {
  const { t } = useTexts();
  const write = useServerWrite('recognition');
  const { id, version, sourceEntryId, targetEntryId, status, sourceEntry, targetEntry } = edge;
  const form = useVersionedForm({
    values: { sourceEntryId, targetEntryId, status, reason: '' },
    version,
    contract: ProposedEdgeInput,
    keptAs: `proposed-edge:${id}`,
    write,
    send: (body, then) => {
      const path = joinPaths(analysisPath(projectId, runId), apiPath`/edges/${id}`);
      const search = searchChange(list, ({ items }) => {
        const now = items.find((item) => item.id === id);
        // The listed `reason` is that of the analysis, so the user's reason can't be compared. The version must be
        // newer, since the other values may be the same as before.
        return now && now.version > version && { ...now, reason: body.reason };
      });
      write.mutate(serverWrite<ProposedEdgeInput>('PATCH', path, body, search), then);
    },
    onSaved: () => onEditing(false),
  });
  const shared = { projectId, runId };
  const start = useFocusOnMount<HTMLElement>();
  return (
    <section ref={start} className="opened-part" aria-label={t('edit')} tabIndex={-1}>
      <VersionedForm form={form} keepsInputOnCancel onCancel={onCancel}>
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
          <TextArea {...form.text('reason')} rows={2} maxLength={4000} required />
        </label>
      </VersionedForm>
    </section>
  );
}
