import { useRef, useState } from 'react';
import { type MuffeSplicePlan, TubePairInput } from '../../core/contracts/splicePlans.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { RemoteObjectPicker } from '../../editing/RemoteObjectPicker.tsx';
import { RepeatableForm } from '../../editing/RepeatableForm.tsx';
import { useRezizMutation } from '../../editing/useRezizMutation.ts';
import { useVersionedForm } from '../../editing/useVersionedForm.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { addPairs } from '../addPairs.ts';
import { useManualPlanning } from '../manualPlanning.ts';
import './draft.css';
import { FreeTubeSelect } from './FreeTubeSelect.tsx';
import { repeatLostWrite } from './repeatLostWrite.ts';

interface Props {
  readonly projectId: string;
  readonly plan: MuffeSplicePlan;
}

const sides = [
  { role: 'INCOMING', tube: 'sourceTubeId' },
  { role: 'OUTGOING', tube: 'targetTubeId' },
] as const;

/** Adds one splice of two tubes to a draft. Cables and note stay for the next one. */
export function MappingForm({ projectId, plan }: Props) {
  const { t } = useTexts();
  const firstTube = useRef<HTMLDivElement>(null);
  const isManual = useManualPlanning();
  const write = useRezizMutation();
  const [cableIds, setCableIds] = useState({ INCOMING: '', OUTGOING: '' });
  const [note, setNote] = useState('');
  const form = useVersionedForm({
    values: { sourceTubeId: '', targetTubeId: '', note },
    contract: TubePairInput,
    write,
    send(pair, then) {
      const input = { version: plan.version, pairs: [{ ...pair, note: pair.note || null }] };
      const splice = addPairs(projectId, plan.id, isManual ? { ...input, deriveDependencies: true } : input);
      write.mutate(repeatLostWrite(write, splice), {
        ...then,
        onSuccess(answer) {
          setNote(pair.note ?? '');
          then.onSuccess(answer);
          firstTube.current?.querySelector('select')?.focus();
        },
      });
    },
    keptOnReload: ['sourceTubeId', 'targetTubeId', 'note'],
  });
  const { values } = form;

  return (
    <CollapsibleSection title={t('reziz.addMapping')} open className="splice-entry">
      <RepeatableForm
        form={form}
        write={write}
        canSave={values.sourceTubeId !== '' && values.targetTubeId !== ''}
        saveLabel={t('reziz.addMapping')}
        savedText={t('stage322.saved')}
      >
        <div className="splice-ends">
          {sides.map(({ role, tube }) => (
            <fieldset key={role} className="stack">
              <legend>{t(`reziz.roles.${role}`)}</legend>
              <RemoteObjectPicker
                projectId={projectId}
                kind="CableConnection"
                planId={plan.id}
                scope="INCLUDED"
                role={role}
                title={t('reziz.physicalCable')}
                value={cableIds[role]}
                onChange={(id) => {
                  setCableIds({ ...cableIds, [role]: id ?? '' });
                  form.change({ [tube]: '' });
                }}
                required
              />
              <div ref={role === 'INCOMING' ? firstTube : undefined}>
                <FreeTubeSelect
                  kind="Muffe"
                  projectId={projectId}
                  plan={plan}
                  cableId={cableIds[role]}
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
