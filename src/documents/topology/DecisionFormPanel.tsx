import { useRef } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import {
  TOPOLOGY_REVIEW_FIELDS,
  type TopologyDecisionInput,
  type TopologyItem,
} from '../../core/contracts/recognition.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { useFocusOnMount } from '../../core/ui/useFocusOnMount.ts';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { analysisPath } from '../workspace/analysisPath.ts';
import {
  DecisionForm,
  listDecisionChanges,
  NODE_FIELDS,
  NUMBER_FIELDS,
  nodeFields,
  numberFields,
  readDecisionValues,
  shownFields,
} from './decisionForm.ts';
import { searchDecision, topologyItemQuery } from './searchDecision.ts';
import { TopologyNodePicker } from './TopologyNodePicker.tsx';

interface Props {
  readonly projectId: string;
  readonly jobId: string;
  readonly item: TopologyItem;
  readonly onCancel: () => void;
  readonly onSaved: () => void;
}

/** The form to confirm, reject or correct a connection that an analysis has derived from a document. */
export function DecisionFormPanel({ projectId, jobId, item, onCancel, onSaved }: Props) {
  const { t } = useTexts();
  const write = useServerWrite('derivedTopology');
  const action = useRef<TopologyDecisionInput['action']>('CONFIRM');
  const values = readDecisionValues(item);
  const form = useVersionedForm({
    values,
    numbers: NUMBER_FIELDS,
    version: item.version,
    contract: DecisionForm,
    keptAs: `topology-decision:${item.id}`,
    write,
    send: ({ version, ...body }, then) => {
      const fields = action.current === 'REJECT' ? {} : listDecisionChanges(values, body);
      const path = joinPaths(analysisPath(projectId, jobId), apiPath`/topology/${item.id}`);
      const input = { version, action: action.current, comment: body.comment, fields };
      const search = searchDecision(topologyItemQuery(projectId, jobId, item.id), input);
      write.mutate(serverWrite<TopologyDecisionInput>('PATCH', path, input, search), then);
    },
    onSaved,
  });
  const submitAs = (chosen: TopologyDecisionInput['action']) => () => {
    action.current = chosen;
    form.submit();
  };

  const reviewed = TOPOLOGY_REVIEW_FIELDS[item.type ?? ''] ?? [];
  const isAsked = (name: string) =>
    reviewed.includes(name) || (name === 'cassetteNumber' && name in item.fields);
  return (
    <section className="stack" aria-label={t('topology.manualReview')}>
      <h3 ref={useFocusOnMount<HTMLHeadingElement>()} className="opened-part" tabIndex={-1}>
        {t('topology.manualReview')}
      </h3>
      <VersionedForm
        form={{ ...form, submit: submitAs('CONFIRM') }}
        keepsInputOnCancel
        saveLabel={t('reference.confirm')}
        otherActions={
          <>
            <RunButton isRunning={form.isSaving} disabled={!form.canSend} onClick={submitAs('REJECT')}>
              {t('reference.reject')}
            </RunButton>
            <RunButton isRunning={form.isSaving} disabled={!form.canSend} onClick={submitAs('EDIT')}>
              {t('save')}
            </RunButton>
          </>
        }
        onCancel={onCancel}
      >
        {nodeFields.filter(isAsked).map((name) => (
          <TopologyNodePicker
            key={name}
            projectId={projectId}
            jobId={jobId}
            kind={name === 'ownerKey' ? ownerKind(shownFields(item).ownerType) : NODE_FIELDS[name]}
            allowOwner={name === 'ownerKey'}
            label={t(`topology.fields.${name}`)}
            value={form.values[name]}
            onChange={(key) => form.change({ [name]: key })}
          />
        ))}
        {numberFields.filter(isAsked).map((name) => (
          <DecimalField key={name} label={t(`topology.fields.${name}`)} {...form.number(name)} />
        ))}
        {item.type === 'SOURCE_CONTRADICTION' && (
          <label>
            {t('topology.variant')}
            <select {...form.text('selectedVariant')}>
              <option value="">{t('topology.choose')}</option>
              <option value="TEXT">{t('topology.textVariant')}</option>
              <option value="GRAPHIC">{t('topology.graphicVariant')}</option>
            </select>
          </label>
        )}
        <label>
          {t('topology.comment')}
          <TextArea {...form.text('comment')} rows={2} maxLength={4000} required />
        </label>
      </VersionedForm>
    </section>
  );
}

function ownerKind(ownerType: unknown): string {
  if (ownerType === 'POP') return 'Pop';
  return ownerType === 'KVZ' ? 'Kvz' : NODE_FIELDS.ownerKey;
}
