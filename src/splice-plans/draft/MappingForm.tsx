import { useRef, useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import type { PrepareSearch } from '../../core/api/sendCreation.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import {
  type AssignmentBatchInput,
  MuffeSpliceAssignment,
  type MuffeSplicePlan,
  TubePairInput,
} from '../../core/contracts/splicePlans.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { RemoteObjectPicker } from '../../editing/RemoteObjectPicker.tsx';
import { RepeatableForm } from '../../editing/RepeatableForm.tsx';
import { useRezizMutation } from '../../editing/useRezizMutation.ts';
import { useVersionedForm } from '../../editing/useVersionedForm.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useManualPlanning } from '../manualPlanning.ts';
import { planKinds } from '../planKinds.ts';
import './draft.css';
import { FreeTubeSelect } from './FreeTubeSelect.tsx';
import { repeatLostWrite } from './repeatLostWrite.ts';

interface Props {
  readonly projectId: string;
  readonly plan: MuffeSplicePlan;
}

const sides = [
  { role: 'INCOMING', cable: 'sourceCableId', tube: 'sourceTubeId' },
  { role: 'OUTGOING', cable: 'targetCableId', tube: 'targetTubeId' },
] as const;

/** Adds one splice of two tubes to a draft. Cables and note stay for the next one. */
export function MappingForm({ projectId, plan }: Props) {
  const { t } = useTexts();
  const firstTube = useRef<HTMLDivElement>(null);
  const isManual = useManualPlanning();
  const write = useRezizMutation();
  const [kept, setKept] = useState({ sourceCableId: '', targetCableId: '', note: '' });
  const form = useVersionedForm({
    values: { ...kept, sourceTubeId: '', targetTubeId: '' },
    contract: TubePairInput.strip(),
    write,
    send(pair, then) {
      const { sourceCableId, targetCableId, note } = form.values;
      write.mutate(repeatLostWrite(write, addPair(projectId, plan, pair, isManual)), {
        ...then,
        onSuccess(answer) {
          setKept({ sourceCableId, targetCableId, note });
          then.onSuccess(answer);
          firstTube.current?.querySelector('select')?.focus();
        },
      });
    },
    keptOnReload: ['sourceCableId', 'sourceTubeId', 'targetCableId', 'targetTubeId', 'note'],
  });
  const { values } = form;

  return (
    <CollapsibleSection title={t('reziz.addMapping')} open className="splice-entry">
      <RepeatableForm
        form={form}
        write={write}
        canSave={values.sourceTubeId !== '' && values.targetTubeId !== ''}
        saveLabel={t('reziz.addMapping')}
      >
        <div className="splice-ends">
          {sides.map(({ role, cable, tube }) => (
            <fieldset key={role} className="stack">
              <legend>{t(`reziz.roles.${role}`)}</legend>
              <RemoteObjectPicker
                projectId={projectId}
                kind="CableConnection"
                planId={plan.id}
                scope="INCLUDED"
                role={role}
                title={t('reziz.physicalCable')}
                value={values[cable]}
                onChange={(id) => form.change({ [cable]: id ?? '', [tube]: '' })}
                required
              />
              <div ref={role === 'INCOMING' ? firstTube : undefined}>
                <FreeTubeSelect
                  kind="Muffe"
                  projectId={projectId}
                  planId={plan.id}
                  cableId={values[cable]}
                  value={values[tube]}
                  onChange={(id) => form.change({ [tube]: id })}
                />
              </div>
            </fieldset>
          ))}
        </div>
        <label>
          {t('description')}
          <textarea {...form.text('note')} rows={2} maxLength={4000} />
        </label>
      </RepeatableForm>
    </CollapsibleSection>
  );
}

function addPair(projectId: string, plan: MuffeSplicePlan, pair: TubePairInput, isManual: boolean) {
  const path = joinPaths(planKinds.Muffe.planPath(projectId, plan.id), apiPath`/assignments`);
  const { version } = plan;
  const { sourceTubeId, targetTubeId, note } = pair;
  const pairs = [{ sourceTubeId, targetTubeId, note: note || null }];
  const input = isManual ? { version, pairs, deriveDependencies: true } : { version, pairs };
  const assignments = readAllQuery(queryKeys.reziz('tasks', plan.id, 'all'), path, MuffeSpliceAssignment);
  // A tube is spliced once in a plan: where both are, this is the splice whose answer got lost.
  const search: PrepareSearch = async (cache) => async () => {
    const splices = await cache.fetchQuery({ ...assignments, staleTime: 0, retry: false });
    return splices.find(({ source, target }) => source.id === sourceTubeId && target.id === targetTubeId);
  };
  return serverWrite<AssignmentBatchInput>('POST', path, input, search);
}
