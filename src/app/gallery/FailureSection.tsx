/*
 * Shows what an ErrorBoundary does with a child that throws while being drawn. The button sets the
 * flag that makes the child throw, and stands outside the boundary so that the failure doesn't
 * take it away too.
 */
import { useState } from 'react';
import { Button } from '@/ui/Button';
import { ErrorBoundary } from '@/ui/ErrorBoundary';
import { Typography } from '@/ui/Typography';
import { Section } from './Section';

function Fragile({ isBroken }: { readonly isBroken: boolean }) {
  if (isBroken) throw new Error('A part of the gallery fails to draw, as asked for');
  return (
    <Typography type="body1" testID="Gallery_Fragile">
      fragile
    </Typography>
  );
}

export function FailureSection() {
  const [isBroken, setBroken] = useState(false);
  return (
    <Section title="ErrorBoundary">
      <ErrorBoundary>
        <Fragile isBroken={isBroken} />
      </ErrorBoundary>
      <Button ghostOnly text="break" onPress={() => setBroken(true)} testID="Break" />
    </Section>
  );
}
