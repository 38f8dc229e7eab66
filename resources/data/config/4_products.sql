-- The store's products, once; the tables of the channels differ in currency only.
-- Families: 1 gold (bars of the shop), 3 offers (1 limited time, 2 unlimited energy), 4 subscriptions,
-- 5 season pass, 6 gift bags after a loss, 7 piggy bank, 8 gift for new players, 10 bundles (panels),
-- 11 boxes of the endless treasure, 12 sale packs: each brings far more than the bundle of its price.
-- "discount" is the price over what the goods cost one by one: gold as in the smallest bar, the rest for
-- gold as in goodsprice and energyshopconfig. Subscriptions carry the award of one day.
CREATE TEMP TABLE product(
    type, id, identifier, goods, extra, price, tag, consumable, discount, name, title, purchase_limit_cost);
INSERT INTO product VALUES
    (1, 1, 'sorbel_gold_1', 'Gold=500', '', 0.99, 0, 1, 1, 'gold_1', 'shop_title_gold', 0),
    (1, 2, 'sorbel_gold_2', 'Gold=1100', '', 1.99, 0, 1, 0.9, 'gold_2', 'shop_title_gold', 0),
    (1, 3, 'sorbel_gold_3', 'Gold=2900', '', 4.99, 0, 1, 0.86, 'gold_3', 'shop_title_gold', 0),
    (1, 4, 'sorbel_gold_4', 'Gold=6200', '', 9.99, 0, 1, 0.8, 'gold_4', 'shop_title_gold', 0),
    (1, 5, 'sorbel_gold_5', 'Gold=13500', '', 19.99, 0, 1, 0.74, 'gold_5', 'shop_title_gold', 0),
    (1, 6, 'sorbel_gold_6', 'Gold=37000', '', 49.99, 0, 1, 0.68, 'gold_6', 'shop_title_gold', 0),
    (3, 1, 'sorbel_offer_limited', 'Gold=1200+Goods_1=3+Goods_3=3+EnergyTime=2', '', 1.99, 0, 1, 0.5,
     'offer_limited', 'shop_title_offer', 0),
    (3, 2, 'sorbel_offer_energy', 'EnergyTime=5', 'Gold=300', 0.99, 0, 1, 0.67, 'offer_energy',
     'shop_title_energy', 0),
    (4, 1, 'sorbel_vip_month', 'Gold=30+Goods_1=1', 'EnergyTime=0.5', 9.99, 0, 0, 1, 'vip_month',
     'shop_title_vip', 0),
    (4, 2, 'sorbel_vip_month_plus', 'Gold=60+Goods_1=2', 'EnergyTime=2', 14.99, 0, 0, 1, 'vip_month_plus',
     'shop_title_vip', 0),
    (5, 1, 'sorbel_pass', '', '', 4.99, 0, 1, 1, 'pass', 'shop_title_pass', 0),
    (6, 1, 'sorbel_reborn_1', 'Gold=500+Goods_1=2+Goods_3=2', 'EnergyTime=0.5', 0.99, 0, 1, 0.5, 'reborn_1',
     'shop_title_reborn', 5),
    (6, 2, 'sorbel_reborn_2', 'Gold=1200+Goods_1=3+Goods_3=4', 'EnergyTime=1', 1.99, 0, 1, 0.5, 'reborn_2',
     'shop_title_reborn', 30),
    (6, 3, 'sorbel_reborn_3', 'Gold=3300+Goods_1=6+Goods_3=8', 'EnergyTime=3', 4.99, 0, 1, 0.5, 'reborn_3',
     'shop_title_reborn', 0),
    (7, 1, 'sorbel_piggybank', '', '', 2.99, 0, 1, 1, 'piggybank', 'shop_title_piggybank', 0),
    (8, 1, 'sorbel_noobgift', 'Gold=800+Goods_1=2+Goods_2=2+Goods_5=2+EnergyTime=2', '', 0.99, 0, 1, 0.3,
     'noobgift', 'noobgift.title', 0.99),
    (10, 1, 'sorbel_bundle_1', 'Gold=700+Goods_2=3+Goods_5=3+EnergyTime=1', '', 1.99, 1, 1, 0.75, 'special_offer',
     'shop_title_bundle_1', 0),
    (10, 2, 'sorbel_bundle_2', 'Gold=1800+Goods_1=4+Goods_3=4+Goods_5=4+EnergyTime=3+Unlimit_Goods_2=1', '',
     4.99, 1, 1, 0.75, 'bundle_2', 'shop_title_bundle_2', 0),
    (10, 3, 'sorbel_bundle_3', 'Gold=4000+Goods_1=8+Goods_3=8+Goods_4=5+Goods_7=5+EnergyTime=12+Unlimit_Goods_1=2',
     '', 9.99, 2, 1, 0.66, 'bundle_3', 'shop_title_bundle_3', 0),
    (11, 1, 'sorbel_treasure_1', 'Gold=500+Goods_3=2', '', 0.99, 0, 1, 1, 'treasure_1', 'shop_title_offer', 0),
    (11, 2, 'sorbel_treasure_2', 'Gold=1600+Goods_1=3+Goods_5=3+EnergyTime=2', '', 2.99, 0, 1, 1, 'treasure_2',
     'shop_title_offer', 0),
    (12, 1, 'sorbel_sale_1', 'Gold=1400+Goods_2=4+Goods_5=4+EnergyTime=2', '', 1.99, 0, 1, 0.45, 'sale_1',
     'shop_title_offer', 0),
    (12, 2, 'sorbel_sale_2', 'Gold=4000+Goods_1=6+Goods_3=6+Goods_5=6+EnergyTime=6+Unlimit_Goods_2=2', '', 4.99, 0,
     1, 0.4, 'sale_2', 'shop_title_offer', 0),
    (12, 3, 'sorbel_sale_3',
     'Gold=9000+Goods_1=12+Goods_3=12+Goods_4=8+Goods_7=8+EnergyTime=24+Unlimit_Goods_1=3', '', 9.99, 0, 1, 0.35,
     'sale_3', 'shop_title_offer', 0);

-- The heaps of gold grow with the price.
ALTER TABLE product ADD COLUMN logo DEFAULT '';
UPDATE product SET logo = 'common_shop_jinbi_0' || id WHERE type = 1;
UPDATE product SET logo = 'common_shop_jinbi_0' || (id + 3) WHERE type = 10;

CREATE TEMP TABLE currency(channel, rate);
INSERT INTO currency VALUES('shareit', 80), ('tavik', 7), ('KES', 130), ('KOBO', 155000), ('INR', 80);

CREATE TABLE googleiapdata AS
    SELECT type, id, identifier, goods, extra, price, tag, consumable, discount, name, logo, title,
           purchase_limit_cost
    FROM product;
CREATE TABLE iosiapdata AS SELECT * FROM googleiapdata;
CREATE TABLE amazoniapdata AS SELECT * FROM googleiapdata;
CREATE TABLE catappultiapdata AS SELECT * FROM googleiapdata;
-- What a player has spent is counted in the store's currency, and so are the limits.
CREATE TABLE shareitiapdata AS SELECT * FROM googleiapdata;
UPDATE shareitiapdata SET (price, purchase_limit_cost) =
    (SELECT round(price * rate), round(purchase_limit_cost * rate) FROM currency WHERE channel = 'shareit');

CREATE TABLE tavikiapdata AS
    SELECT type, id, type * 100 + id AS uuid, identifier, goods, extra,
           round(price * (SELECT rate FROM currency WHERE channel = 'tavik')) AS price, tag, consumable, discount,
           name, logo, title,
           round(purchase_limit_cost * (SELECT rate FROM currency WHERE channel = 'tavik')) AS purchase_limit_cost
    FROM product;

CREATE TABLE ariesahaiapdata AS
    SELECT type, id, identifier, goods, extra, price AS usd,
           round(price * (SELECT rate FROM currency WHERE channel = 'KES')) AS kes,
           round(price * (SELECT rate FROM currency WHERE channel = 'KOBO')) AS kobo,
           round(price * (SELECT rate FROM currency WHERE channel = 'INR')) AS inr, tag, consumable, discount,
           name, logo, title, purchase_limit_cost
    FROM product;
CREATE TABLE ariespsiapdata AS SELECT * FROM ariesahaiapdata;
