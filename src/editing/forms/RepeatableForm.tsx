import type { ComponentProps } from 'react';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { canRepeat } from '../writing/canRepeat.ts';
import { SaveStatus } from '../writing/SaveStatus.tsx';
import type { ServerWriting } from '../writing/useServerWrite.ts';
import { VersionedForm } from './VersionedForm.tsx';

interface Props extends Omit<ComponentProps<typeof VersionedForm>, 'showError'> {
  readonly write: ServerWriting;
}

/** A form that offers a retry if the server was unreachable or has failed. */
export function RepeatableForm({ form, write, children, ...texts }: Props) {
  return (
    <VersionedForm
      form={form}
      {...texts}
      showError={(error) =>
        canRepeat(error) ? (
          <SaveStatus mutation={{ ...write, mutate: form.submit }} />
        ) : (
          <ErrorAlert error={error} />
        )
      }
    >
      {children}
    </VersionedForm>
  );
}
