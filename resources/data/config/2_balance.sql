-- Boosters for gold: one at full price, three for the price of two and a half.
INSERT INTO goodsprice VALUES
    (1, 1, 120, 1), (1, 3, 300, 0.83), (1, 8, 720, 0.75), -- colour bomb
    (2, 1, 90, 1), (2, 3, 225, 0.83), (2, 8, 540, 0.75),  -- five moves
    (3, 1, 100, 1), (3, 3, 250, 0.83), (3, 8, 600, 0.75), -- bomb and line
    (4, 1, 110, 1), (4, 3, 275, 0.83), (4, 8, 660, 0.75), -- swap
    (5, 1, 100, 1), (5, 3, 250, 0.83), (5, 8, 600, 0.75), -- hammer
    (6, 1, 80, 1), (6, 3, 200, 0.83), (6, 8, 480, 0.75),  -- shuffle
    (7, 1, 150, 1), (7, 3, 375, 0.83), (7, 8, 900, 0.75); -- cross

-- Five units take two and a half hours to come back by themselves.
INSERT INTO energyshopconfig VALUES(1, 100, 'Energy=5'), (2, 180, 'EnergyTime=2'), (3, 600, 'EnergyTime=24');

-- Each week ends with the best day, each award set is a little better than the one before.
INSERT INTO checkindata VALUES
    (1, 1, 'Gold=20'), (1, 2, 'Goods_2=1'), (1, 3, 'Gold=30'), (1, 4, 'Goods_5=1'), (1, 5, 'EnergyTime=0.5'),
    (1, 6, 'Goods_3=1'), (1, 7, 'Gold=80+Goods_1=1'),
    (2, 1, 'Gold=25'), (2, 2, 'Goods_6=1'), (2, 3, 'Unlimit_Goods_2=0.5'), (2, 4, 'Gold=40'), (2, 5, 'Goods_4=1'),
    (2, 6, 'EnergyTime=1'), (2, 7, 'Gold=100+Goods_1=1+Goods_5=1'),
    (3, 1, 'Gold=30'), (3, 2, 'Goods_3=1'), (3, 3, 'Unlimit_Goods_1=0.5'), (3, 4, 'Gold=50'), (3, 5, 'Goods_7=1'),
    (3, 6, 'EnergyTime=2'), (3, 7, 'Gold=120+Goods_1=2+Goods_2=1');

-- Continuing a lost level: dearer each time, and from the second time on with a special piece.
INSERT INTO rebornconfig VALUES
    (1, 5, 15, 90, ''), (2, 5, 15, 120, 'Goods_3=1'), (3, 5, 15, 150, 'Goods_1=1'),
    (4, 5, 20, 190, 'Goods_1=1+Goods_3=1'), (5, 5, 20, 240, 'Goods_1=2+Goods_3=1');

-- Gifts on the map, for reaching a level: two early ones, where the analytics service counts a new player's first
-- steps; then every tenth, a better one every fiftieth.
INSERT INTO stageaward VALUES (4, 'Gold=50', 1), (11, 'Gold=30+Goods_5=1', 1);
INSERT INTO stageaward
WITH RECURSIVE gift(level) AS (SELECT 20 UNION ALL SELECT level + 10 FROM gift WHERE level < 5700)
SELECT level,
       CASE WHEN level % 50 = 0 THEN 'Gold=100+Goods_1=1+EnergyTime=1'
            WHEN level % 30 = 0 THEN 'Gold=40+Goods_3=1'
            WHEN level % 20 = 0 THEN 'Gold=30+Goods_2=1'
            ELSE 'Gold=30+Goods_5=1' END,
       CASE WHEN level % 50 = 0 THEN 3 WHEN level % 20 = 0 THEN 2 ELSE 1 END
FROM gift;

-- Boxes of the endless mode, opened one after another.
INSERT INTO treasureboxaward VALUES
    (1, 15, 'Gold=30+Goods_2=1'), (2, 20, 'Gold=40+Unlimit_Goods_3=0.25'), (3, 30, 'Gold=60+Goods_1=1+EnergyTime=0.5');

INSERT INTO christmasaward VALUES(1, 1, 'Gold=50'), (1, 2, 'Goods_3=1'), (1, 3, 'Gold=80+Goods_1=1');

-- Three awards for each of the five levels of a daily challenge.
INSERT INTO dailyawardconfig VALUES
    (1, 1, 'Gold=20'), (2, 1, 'Goods_6=1'), (3, 1, 'Goods_2=1'),
    (4, 2, 'Gold=25'), (5, 2, 'Goods_5=1'), (6, 2, 'Unlimit_Goods_2=0.25'),
    (7, 3, 'Gold=30'), (8, 3, 'Goods_3=1'), (9, 3, 'EnergyTime=0.25'),
    (10, 4, 'Gold=40'), (11, 4, 'Goods_4=1'), (12, 4, 'Unlimit_Goods_1=0.25'),
    (13, 5, 'Gold=80+Goods_1=1'), (14, 5, 'Gold=60+EnergyTime=1'), (15, 5, 'Gold=60+Goods_7=1');
