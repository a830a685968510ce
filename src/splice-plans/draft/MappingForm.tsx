import { useRef, useState } from 'react';
import { uuid } from '../../core/contracts/fields.ts';
import { type MuffeSplicePlan, TubePairInput } from '../../core/contracts/splicePlans.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { RepeatableForm } from '../../editing/forms/RepeatableForm.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { RemoteObjectPicker } from '../../editing/pickers/RemoteObjectPicker.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { addPairs } from '../addPairs.ts';
import { useManualPlanning } from '../manualPlanning.ts';
import { usePlanCableNames } from '../usePlanCableNames.ts';
import './draft.css';
import { FreeTubeSelect } from './FreeTubeSelect.tsx';

interface Props {
  readonly projectId: string;
  readonly plan: MuffeSplicePlan;
}

const sides = [
  { role: 'INCOMING', cable: 'sourceCableId', tube: 'sourceTubeId' },
  { role: 'OUTGOING', cable: 'targetCableId', tube: 'targetTubeId' },
] as const;

const nothing = { sourceCableId: '', sourceTubeId: '', targetCableId: '', targetTubeId: '', note: '' };
const Mapping = TubePairInput.extend({ sourceCableId: uuid, targetCableId: uuid });

/** Adds a single splice of two tubes to a draft. The cables and the note stay filled in for the next splice. */
export function MappingForm({ projectId, plan }: Props) {
  const { t } = useTexts();
  const firstTube = useRef<HTMLDivElement>(null);
  const isManual = useManualPlanning();
  const { name } = usePlanCableNames();
  const write = useFibreWrite();
  const [last, setLast] = useState(nothing);
  const form = useVersionedForm({
    values: last,
    contract: Mapping,
    keptAs: `splice-mapping:${plan.id}`,
    write,
    send({ sourceCableId, targetCableId, ...pair }, then) {
      const input = { version: plan.version, pairs: [{ ...pair, note: pair.note || null }] };
      const splice = addPairs(projectId, plan.id, isManual ? { ...input, deriveDependencies: true } : input);
      write.mutate(splice, {
        ...then,
        onSuccess(answer, isLate) {
          setLast({ ...nothing, sourceCableId, targetCableId, note: pair.note ?? '' });
          then.onSuccess(answer);
          if (!isLate) firstTube.current?.querySelector('select')?.focus();
        },
      });
    },
  });
  const { values } = form;
  const created = form.created && {
    name: `${name(last.sourceCableId, '')} → ${name(last.targetCableId, '')}`,
  };

  return (
    <CollapsibleSection title={t('reziz.addMapping')} open className="splice-entry">
      <RepeatableForm
        form={{ ...form, created }}
        write={write}
        canSave={values.sourceTubeId !== '' && values.targetTubeId !== ''}
        disabledReason={t('planning.chooseFirst')}
        isSecondary
        saveLabel={t('reziz.addMapping')}
        savedText={t('stage322.saved')}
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
                  plan={plan}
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
          <TextArea {...form.text('note')} rows={2} maxLength={4000} />
        </label>
      </RepeatableForm>
    </CollapsibleSection>
  );
}
