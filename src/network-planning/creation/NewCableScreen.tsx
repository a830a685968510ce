import { flushSync } from 'react-dom';
import { Link, useNavigate, useParams, useSearchParams } from 'react-router';
import { EndpointType } from '../../core/contracts/enumerations.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { type CableFieldsBut, fibreCountLimits, USUAL_FIBRE_COUNT } from '../../editing/cables/cableForm.ts';
import { SecondCableNote } from '../../editing/cables/SecondCableNote.tsx';
import { useKeptInput } from '../../editing/forms/useKeptInput.ts';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { ObjectTypePicker } from '../../editing/pickers/ObjectTypePicker.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { endpointTypes } from '../planningKinds.ts';
import { CableLookFields } from './CableLookFields.tsx';
import { CreationPage } from './CreationPage.tsx';
import { CableLook, type NetworkPoint, useNetworkCable, usualFibreCounts } from './useNetworkCable.ts';

/** An address can name the object that the cable starts from. */
const starts = [
  { name: 'kvz', type: 'KVZ', kind: 'kvz' },
  { name: 'pop', type: 'POP', kind: 'popEvs' },
  { name: 'muffe', type: 'MUFFE', kind: 'muffen' },
] as const;

interface Points {
  readonly source: NetworkPoint;
  readonly target: NetworkPoint;
}

/** Lays a cable between two points of the network. */
export function NewCableScreen() {
  const { t } = useTexts();
  const navigate = useNavigate();
  const { id: projectId = '' } = useParams();
  const [address] = useSearchParams();
  const start = starts.find(({ name }) => address.get(name));
  const startId = address.get(start?.name ?? '') ?? '';
  const project = `/projects/${projectId}`;

  const key = `planned-cable:${projectId}/${startId}`;
  const [{ source, target }, setPoints, forgetPoints] = useKeptInput<Points>(
    `${key}/points`,
    () => ({ source: { type: start?.type ?? 'MUFFE', id: startId }, target: { type: 'MUFFE', id: '' } }),
    (points) => points.source.id !== startId || points.target.id !== '',
  );
  const { write, lay } = useNetworkCable(projectId, source, target);
  const form = useVersionedForm({
    values: {
      rezizCount: USUAL_FIBRE_COUNT,
      cableColor: '',
      cableDesignation: '',
      cableNote: '',
    } satisfies CableFieldsBut<'fibersPerTube' | 'origin'>,
    numbers: { rezizCount: fibreCountLimits },
    contract: CableLook,
    keptAs: key,
    write,
    send: (look, then) => lay?.(look, then),
    onSaved() {
      // The guard asks in the same turn.
      flushSync(forgetPoints);
      const next = start ? `splice-planning/${start.kind}/${startId}` : 'network-planning/cables';
      navigate(`${project}/${next}`, { replace: true });
    },
  });

  return (
    <CreationPage title="simplePlanning.addCable" list="cables">
      <p className="soft">
        {t('manualPlanning.reuseCable')}{' '}
        <Link to={`${project}/cables`}>{t('manualPlanning.actions.existing')}</Link>
      </p>
      <VersionedForm form={form} canSave={lay !== undefined} offReason={t('planning.chooseFirst')}>
        <PointChoice
          legend={t('simplePlanning.sourcePoint')}
          projectId={projectId}
          point={source}
          onChange={(point) => setPoints({ source: point, target })}
        />
        <PointChoice
          legend={t('simplePlanning.targetPoint')}
          projectId={projectId}
          point={target}
          onChange={(point) => setPoints({ source, target: point })}
        />
        <DecimalField
          label={t('simplePlanning.capacity')}
          {...form.number('rezizCount')}
          suggestions={usualFibreCounts}
          hint={t('pop.twelveRezizHint')}
          required
        />
        <SecondCableNote projectId={projectId} between={[source, target]} />
        <CableLookFields color={form.text('cableColor')} designation={form.text('cableDesignation')} />
        <label>
          {t('description')}
          <TextArea {...form.text('cableNote')} rows={2} maxLength={4000} />
        </label>
      </VersionedForm>
    </CreationPage>
  );
}

interface PointChoiceProps {
  readonly legend: string;
  readonly projectId: string;
  readonly point: NetworkPoint;
  readonly onChange: (point: NetworkPoint) => void;
}

function PointChoice({ legend, projectId, point: { type, id }, onChange }: PointChoiceProps) {
  const { t } = useTexts();
  return (
    <fieldset className="stack cable-point">
      <legend>{legend}</legend>
      <label>
        {t('reziz.objectType')}
        <select
          value={type}
          onChange={({ target }) => onChange({ type: EndpointType.parse(target.value), id: '' })}
        >
          {Object.values(endpointTypes).map((option) => (
            <option key={option} value={option}>
              {t(`reziz.object.${option}`)}
            </option>
          ))}
        </select>
      </label>
      <ObjectTypePicker
        projectId={projectId}
        type={type}
        value={id}
        onChange={(objectId) => onChange({ type, id: objectId })}
      />
    </fieldset>
  );
}
