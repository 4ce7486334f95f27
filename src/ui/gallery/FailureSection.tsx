/*
 * Shows an error boundary at work: the button sets a flag, and the next drawing of the part inside
 * the boundary throws.
 */
import { useState } from 'react';
import { Button } from '../Button';
import { ErrorBoundary } from '../ErrorBoundary';
import { Typography } from '../Typography';
import { Section } from './Section';

function Fragile({ isBroken }: { readonly isBroken: boolean }) {
  // Thrown while drawing, because a boundary doesn't catch what a press handler throws.
  if (isBroken) throw new Error('A part of the gallery fails to draw, as asked for');
  return (
    <Typography type="body1" testID="Gallery_Fragile">
      fragile
    </Typography>
  );
}

export function FailureSection() {
  // Nothing sets this back to false: the part stays broken until the section is mounted anew.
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
