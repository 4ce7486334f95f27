// Loads the app once the worker stands between this page and the network.

const scripts = JSON.parse(document.currentScript.dataset.scripts);

async function underControl() {
  const { serviceWorker } = navigator;
  if (!serviceWorker) throw new Error('This page needs a secure address: open it as http://localhost or over https.');
  await serviceWorker.register('/worker.js');
  if (serviceWorker.controller) return;
  const controlled = new Promise((resolve) => {
    serviceWorker.addEventListener('controllerchange', resolve, { once: true });
  });
  (await serviceWorker.ready).active.postMessage('claim');
  if (!serviceWorker.controller) await controlled;
}

underControl().then(
  () => {
    for (const src of scripts)
      document.body.append(Object.assign(document.createElement('script'), { src, async: false }));
  },
  (error) => {
    document.getElementById('root').textContent = error.message;
  },
);
